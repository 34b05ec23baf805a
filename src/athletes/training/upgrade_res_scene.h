#pragma once

#include <functional>

#include "core/screen/sub_scene_base.h"
#include "engine/task/load_ticket.h"

namespace racer::athletes {

class SoldierRunBase;

// The stage on which an athlete shows what came of an attempt at a star. The only one that is seen
// while it exists.
class UpgradeResScene : public core::SubSceneBase {
 public:
  engine::Ref<SoldierRunBase> RunBase;
  engine::Ref<engine::SceneObject> flowers;  // confetti for a success

  core::SubSceneType GetSceneType() const override { return core::SubSceneType::HomeHubGame; }
  engine::Camera* GetSceneCamera() const override { return sceneCamera.Get(); }

  // Nothing happens for an athlete that the player does not have.
  void CreateAnimal(std::int32_t athleteId, std::function<void()> onComplete);

  void OnDestroyed() override;

 private:
  engine::Ref<engine::Camera> sceneCamera;
  engine::Ref<engine::SceneObject> animalContent;
  std::uint32_t loads = 0;

  BOOST_DESCRIBE_CLASS(UpgradeResScene, (SubSceneBase), (flowers), (), (sceneCamera, animalContent))
};

}  // namespace racer::athletes
