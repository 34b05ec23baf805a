#pragma once

#include "engine/input/input.h"
#include "engine/loop/time.h"

namespace racer::engine {

// When something new has appeared on the screen. A finger that goes down before the player has
// noticed it was meant for what was there before, as in a double tap, and must not dismiss it.
class Appearance {
 public:
  static constexpr float NoticeTime = 0.5f;  // seconds

  void Restart() {
    constexpr float ReactionTime = 0.2f;  // of players who do not touch the screen, but wait
    const double now = Time::UnscaledNow();
    const bool isWaiting = now - Input::GetTouchTime() >= NoticeTime;
    noticed = now + (isWaiting ? ReactionTime : NoticeTime);
  }
  bool IsNoticed() const { return Time::UnscaledNow() >= noticed; }

 private:
  double noticed = 0;
};

}  // namespace racer::engine
