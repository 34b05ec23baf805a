#pragma once

#include "core/dialog/dialog.h"
#include "engine/tween/tween.h"
#include "home/beat_run/beat_run_screens.h"
#include "roster/model/game_base_scene.h"

namespace racer::engine {
class Text;
}

namespace racer::home {

class CountDown;

// The scene of the lane. The camera follows the runner forward, but not to the sides. Road, gates
// and crowd seem endless, because each moves on by its length when the runner has run that far.
class BeatRunScene : public roster::GameBaseScene {
 public:
  // Always creates the same athlete, regardless of which ones the player has.
  void CreateRunner();
  void OnCreated() override;
  void OnLateUpdate() override;

 private:
  void CreateInit(roster::SoldierRunBase& model);
  void FollowRun(const BeatRunStartRunEvent&) { cameraFollow = true; }

  // The camera's position relative to the runner, and its rotation.
  engine::Vector3 posOffset{0, 12, -16}, rotOffset{18, 0, 0};
  std::vector<engine::Ref<engine::Transform>> scenery;
  std::vector<float> sceneryLengths;

  engine::Vector3 initCameraPos{0};
  bool cameraFollow = false;
  std::uint32_t runnerLoads = 0;

  BOOST_DESCRIBE_CLASS(BeatRunScene, (GameBaseScene), (), (),
                       (posOffset, rotOffset, scenery, sceneryLengths))
};

// Shown during a run: the controls and the countdown, and then score and combo.
class BeatRunDialog : public core::Dialog<> {
 public:
  void Show() override;
  bool HandleBackEvent() override;
  bool DelaysRewards() const override { return true; }
  void QuitGame();
  void OnDestroyed() override;

 private:
  static constexpr float comboAnimDuration = 0.1f;

  void OnCountDown(const BeatRunUpdateCountDownEvent& event);
  void OnStartRun(const BeatRunStartRunEvent&);
  void OnScore(const BeatRunUpdateScoreEvent& event);
  void OnCombo(const BeatRunUpdateComboEvent& event);
  void OnEnd(const BeatRunCloseAllDialogEvent&) { Close(); }

  engine::Ref<engine::SceneObject> beatRunScenePrefab, tips, ui;
  engine::Ref<engine::Text> score, combo;
  engine::Ref<engine::RectTransform> comboObj;
  engine::Ref<CountDown> countDown;

  engine::Ref<BeatRunScene> beatRunScene;
  engine::Tween comboTweener;
  engine::Color comboColor;
  bool isRunning = false;

  BOOST_DESCRIBE_CLASS(BeatRunDialog, (Dialog<>), (QuitGame), (),
                       (beatRunScenePrefab, tips, ui, score, combo, comboObj, countDown))
};

}  // namespace racer::home
