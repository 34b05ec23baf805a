#pragma once

#include "home/games/hub_game_dialog.h"

namespace racer::engine {
class Animator;
class ParticleSystem;
}  // namespace racer::engine

namespace racer::home {

class TreadmillScene : public roster::GameBaseScene {
 public:
  engine::Ref<engine::Animator> treadmill;

 private:
  BOOST_DESCRIBE_CLASS(TreadmillScene, (GameBaseScene), (treadmill), (), ())
};

// The treadmill game. A marker sweeps along a bar, and taps score while it is on a zone. Perfect
// taps make the marker and the athlete faster. If the player misses, the athlete falls.
class GameTreadmillDialog : public HubGameDialog {
 public:
  void Show() override;

 protected:
  void UpdateGame() override;

 private:
  static constexpr float BgMoveDistance = 900, BgMoveDuration = 1;
  static constexpr float BgWidth = 900, BgDoMoveMinRate = 0.25f, BgDoMoveMaxRate = 0.5f;
  static constexpr float FailInterval = 1, SprintDuration = 0.5f;
  static constexpr float ArrowDoMoveDuration = 3, ArrowDoMoveDurationPerChange = 0.5f,
                         ArrowDoMoveMinDuration = 1;
  static constexpr float AnimatorInitialSpeed = 1, AnimatorChangePerCount = 0.2f,
                         AnimatorMaxSpeed = 1.6f;

  void StartGame();
  void Sweep(float side);
  void Tap();
  void Score(bool perfect);
  void Miss();
  void MoveZones();

  engine::Ref<engine::SceneObject> treadmillScenePreb;
  engine::Ref<engine::RectTransform> greenBg, yellowBg, arrow, animUI;
  engine::Ref<engine::ParticleSystem> effect;

  engine::Ref<TreadmillScene> treadmillScene;
  int perfectCount = 0;  // since the last miss
  bool failPause = false;
  engine::Tween arrowAnim, sprint;

  BOOST_DESCRIBE_CLASS(GameTreadmillDialog, (HubGameDialog), (), (),
                       (treadmillScenePreb, greenBg, yellowBg, arrow, animUI, effect))
};

}  // namespace racer::home
