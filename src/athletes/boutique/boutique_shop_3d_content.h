#pragma once

#include <vector>

#include "core/items/reward_data.h"
#include "core/screen/sub_scene_base.h"
#include "engine/task/task.h"
#include "engine/tween/tween.h"

namespace racer::roster {
class DragRotate3D;
}  // namespace racer::roster
namespace racer::engine {
class Light;
class MeshRenderer;
}  // namespace racer::engine

namespace racer::athletes {

class BoutiqueMachine;

// The boutique's 3D scene with its machine. Lights and camera follow what happens behind the
// curtain.
class BoutiqueShop3DContent : public core::SubSceneBase {
 public:
  core::SubSceneType GetSceneType() const override { return core::SubSceneType::Boutique; }
  engine::Camera* GetSceneCamera() const override { return sceneCamera.Get(); }

  // These tasks complete when their movement has ended. A draw starts with CurtainClose.
  engine::Task<> CurtainClose();
  engine::Task<> AwaitMachineStopped() const;  // waits until the curtain was closed long enough
  // Reveals what was drawn. If it was converted into something else, shows the transformation.
  engine::Task<> CurtainOpen(core::RewardData drawn, core::RewardData given);
  engine::Task<> CurtainReset();  // opens the curtain if it is closed
  void CanRotate(bool value);
  void DestroyEffect();

 private:
  engine::Task<> ShowRewardAnim(core::RewardData drawn, core::RewardData given);
  engine::Tween CameraNear(bool near);
  void MoveCurtainGlow(float value);

  engine::Ref<BoutiqueMachine> machine;
  engine::Ref<roster::DragRotate3D> dragRotate3D;
  engine::Ref<engine::Light> sceneLight, spotLight;
  float sceneLightIntensity = 1.1f, spotLightIntensity = 2.4f;
  engine::Ref<engine::Camera> sceneCamera;
  engine::Vector2 cameraFov{5, 3};  // orthographic sizes: far, near
  float moveTime = 0.5f;
  std::vector<engine::Ref<engine::MeshRenderer>> bgMeshRenderer;
  engine::Color bgMaterialLightColor, bgMaterialDarkColor;
  std::vector<engine::Ref<engine::MeshRenderer>> machineCurtain;
  float workAnimMinTime = 1;
  double workAnimStartTime = 0;

  BOOST_DESCRIBE_CLASS(BoutiqueShop3DContent, (SubSceneBase), (), (),
                       (machine, dragRotate3D, sceneLight, spotLight, sceneLightIntensity,
                        spotLightIntensity, sceneCamera, cameraFov, moveTime, bgMeshRenderer,
                        bgMaterialLightColor, bgMaterialDarkColor, machineCurtain, workAnimMinTime))
};

}  // namespace racer::athletes
