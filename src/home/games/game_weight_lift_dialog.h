#pragma once

#include "home/games/hub_game_dialog.h"

namespace racer::engine {
class ParticleSystem;
}
namespace racer::ui {
class LongClickButton;
}

namespace racer::home {

class WeightLiftScene : public roster::GameBaseScene {
 public:
  engine::Ref<engine::SceneObject> barbell;  // on the floor

 private:
  BOOST_DESCRIBE_CLASS(WeightLiftScene, (GameBaseScene), (barbell), (), ())
};

// The weightlifting game. Holding a button lifts the barbell and moves a marker up a bar. Releasing
// it while the marker is on a zone scores. Perfect lifts make the marker faster.
class GameWeightLiftDialog : public HubGameDialog {
 public:
  void Show() override;
  void OnDestroyed() override;

 protected:
  void UpdateGame() override;

 private:
  static constexpr float BgMoveDistance = 400, BgMoveDuration = 1;
  static constexpr float LiftingTime = 2, ArrowMinLiftingTime = 0.8f,
                         ArrowLiftingTimePerChange = 0.3f;
  static constexpr float ArrowMoveToGreenDistance = 300;
  static constexpr float FailInterval = 1, SuccessInterval = 0.4f;
  static constexpr float FailResetArrowDuration = 0.7f, SuccessResetArrowDuration = 0.5f;

  void HandOverBarbell();
  void StartLift();
  void EndLift();
  void Judge();
  void Score(bool perfect);
  void PutDown();
  void Miss();
  void IgnoreInput(float seconds);
  void ResetArrow(bool isScored);
  bool IsOn(const engine::RectTransform& zone) const;

  engine::Ref<engine::SceneObject> weightLiftScenePreb, barbellPreb;
  engine::Ref<engine::RectTransform> greenBg, yellowBg, arrow, animUI;
  engine::Ref<engine::RectTransform> progressBg;  // a lift ends at its top
  engine::Ref<engine::ParticleSystem> effect;
  engine::Ref<engine::SceneObject> playUI;
  engine::Ref<ui::LongClickButton> longClickButton;

  engine::Ref<WeightLiftScene> weightLiftScene;
  engine::Ref<engine::SceneObject> barbell;  // in the athlete's hands
  float liftingTime = LiftingTime;           // seconds to the green zone
  float arrowSpeed = 0;                      // units per second
  bool isLongClick = false;                  // whether a lift is in progress
  engine::Tween arrowAnim;

  BOOST_DESCRIBE_CLASS(GameWeightLiftDialog, (HubGameDialog), (), (),
                       (weightLiftScenePreb, barbellPreb, greenBg, yellowBg, arrow, animUI,
                        progressBg, effect, playUI, longClickButton))
};

}  // namespace racer::home
