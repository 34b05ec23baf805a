#pragma once

#include <vector>

#include "core/screen/sub_scene_base.h"
#include "engine/math/math.h"

namespace racer::modes {

// The podium of a lineup. Modes may extend it. Template: athletes/SelectManyScene.
class SelectManyScene : public core::SubSceneBase {
 public:
  std::vector<engine::Ref<engine::SceneObject>> AthContent;  // the places, in order
  engine::Ref<engine::SceneObject> Content;
  engine::Ref<engine::Camera> Camera;

  core::SubSceneType GetSceneType() const override { return core::SubSceneType::SelectAthlete; }
  engine::Camera* GetSceneCamera() const override;
  // Restores position and zoom.
  void ResetCamera();

  void OnCreated() override;

 private:
  engine::Vector3 cameraDefPos{0};
  float orthographicSize = 0;

  BOOST_DESCRIBE_CLASS(SelectManyScene, (SubSceneBase), (AthContent, Content, Camera), (), ())
};

}  // namespace racer::modes
