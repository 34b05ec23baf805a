#pragma once

#include "core/dialog/dialog.h"
#include "engine/tween/tween.h"
#include "home/games/games_screens.h"
#include "roster/model/game_base_scene.h"

namespace racer::engine {
class Text;
}
namespace racer::race {
class CompletePanel;
}

namespace racer::home {

// The scene of the summary. The camera moves closer to the athlete.
class HubGameCompleteScene : public roster::GameBaseScene {
 public:
  core::SubSceneType GetSceneType() const override {
    return core::SubSceneType::HomeHubGameComplete;
  }
  engine::Tween PlayCameraAnim();
  engine::Ref<engine::SceneObject> flowers;  // fall if the player has scored

 private:
  engine::Vector3 cameraPos{0}, cameraRotation{0};  // where the camera moves to
  BOOST_DESCRIBE_CLASS(HubGameCompleteScene, (GameBaseScene), (flowers), (),
                       (cameraPos, cameraRotation))
};

// The summary after a game: score, best score and rewards.
class HubGameCompleteDialog : public core::Dialog<HubGameCompleteDialogCtx> {
 public:
  void Show() override;
  bool HandleBackEvent() override;
  void OnNextClick();
  void OnDestroyed() override;

 private:
  void ShowScore();

  engine::Ref<race::CompletePanel> completePanel;
  engine::Ref<engine::Text> scoreText, bestRecord, bestTitle;
  engine::Ref<engine::SceneObject> scenePreb;
  engine::Ref<engine::SceneObject> newBest;

  engine::Ref<HubGameCompleteScene> completeScene;
  engine::Tween anim;

  BOOST_DESCRIBE_CLASS(HubGameCompleteDialog, (Dialog<HubGameCompleteDialogCtx>), (OnNextClick), (),
                       (completePanel, scoreText, bestRecord, bestTitle, scenePreb, newBest))
};

}  // namespace racer::home
