#pragma once

#include "engine/scene/rect_transform.h"
#include "engine/tween/tween.h"

namespace racer::ui {

enum class PlayType { Enabled, Custom };
BOOST_DESCRIBE_ENUM(PlayType, Enabled, Custom)
enum class AnimationType { Move, Scale };
BOOST_DESCRIBE_ENUM(AnimationType, Move, Scale)
enum class MoveType { Up, Down, Left, Right };
BOOST_DESCRIBE_ENUM(MoveType, Up, Down, Left, Right)

// The entrance animation of an element, which slides to its position or grows. It plays whenever
// the element is enabled, or only by ShowAnim. If interrupted, it jumps to its end.
class DotAnimationPro : public engine::Component {
 public:
  PlayType playType = PlayType::Enabled;
  AnimationType animationType = AnimationType::Move;
  engine::Vector3 startScale{0}, endScale{1};
  MoveType moveType = MoveType::Up;
  float startLocalOffset = 0;  // distance from which it slides in
  float animFps = 10;          // duration, in frames of 1/30 second
  engine::Ease animEase = engine::DefaultEase;

  void ShowAnim();

  void OnEnabled() override {
    if (playType == PlayType::Enabled) ShowAnim();
  }
  void OnDisabled() override { animSequence.Kill(); }

 private:
  engine::Tween animSequence;

  BOOST_DESCRIBE_CLASS(DotAnimationPro, (engine::Component),
                       (playType, animationType, startScale, endScale, moveType, startLocalOffset,
                        animFps, animEase),
                       (), ())
};

}  // namespace racer::ui
