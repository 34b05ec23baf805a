#pragma once

#include <functional>

#include "core/screen/sub_scene_base.h"
#include "engine/render/camera.h"
#include "engine/task/load_ticket.h"

namespace racer::roster {

class AnimHeroAnim;
class SoldierRunBase;

// A small stage on which one of the player's athletes plays or celebrates. Replaces the stage that
// was shown before, for as long as it exists.
class GameBaseScene : public core::SubSceneBase {
 public:
  engine::Ref<SoldierRunBase> RunBase;  // null until loaded

  core::SubSceneType GetSceneType() const override { return core::SubSceneType::HomeHubGame; }
  engine::Camera* GetSceneCamera() const override { return sceneCamera.Get(); }
  engine::SceneObject& GetAnimalContent() const { return *animalContent; }

  // Does nothing if the player does not have the athlete.
  void CreateAnimal(std::int32_t athId, std::function<void()> onComplete = {});
  // Plays one of the athlete's animation states, such as Animate(&AnimHeroAnim::Run). Does nothing
  // until the athlete has loaded.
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
