#pragma once

#include <functional>

#include "core/screen/sub_scene_base.h"
#include "engine/render/camera.h"
#include "engine/task/load_ticket.h"

namespace racer::roster {

class AnimHeroAnim;
class SoldierRunBase;

// A small stage on which one of the player's athletes plays or celebrates. The only one that is
// seen while it exists.
class GameBaseScene : public core::SubSceneBase {
 public:
  engine::Ref<SoldierRunBase> RunBase;  // none before it has come

  core::SubSceneType GetSceneType() const override { return core::SubSceneType::HomeHubGame; }
  engine::Camera* GetSceneCamera() const override { return sceneCamera.Get(); }
  engine::SceneObject& GetAnimalContent() const { return *animalContent; }

  // Nothing happens for an athlete that the player does not have.
  void CreateAnimal(std::int32_t athId, std::function<void()> onComplete = {});
  // One of the athlete's states: Animate(&AnimHeroAnim::Run). Without an athlete nobody moves.
  void Animate(void (AnimHeroAnim::*state)()) const;
  void SetAnimSpeed(float speed) const;

  void OnDestroyed() override;

 protected:
  engine::Ref<engine::Camera> sceneCamera;
  engine::Ref<engine::SceneObject> animalContent;

 private:
  std::uint32_t loads = 0;

  BOOST_DESCRIBE_CLASS(GameBaseScene, (SubSceneBase), (), (sceneCamera, animalContent), ())
};

}  // namespace racer::roster
