/*
 * Keeps one fade sequence and a countdown that ping events refill, so repeated warnings prolong
 * the blinking instead of overlapping.
 */
#pragma once

#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"

namespace racer::race {

// Blinks while the connection is slow.
class GamePingWarning : public engine::Component {
 public:
  void OnCreated() override;

 private:
  static constexpr int DefaultLoopCount = 3;

  // The event's contents are not read; its arrival alone starts or prolongs the blinking.
  void ShowWarning(const core::EventPingWarning&);
  void PlayWarningAnim();
  void HideWarning();

  engine::Ref<engine::Graphic> warningImage;
  engine::Tween animSeq;
  int loopCount = 0;  // blinks left

  BOOST_DESCRIBE_CLASS(GamePingWarning, (Component), (), (), (warningImage))
};

}  // namespace racer::race
