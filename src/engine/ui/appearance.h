#pragma once

#include "engine/loop/time.h"

namespace racer::engine {

// When something new has appeared on the screen. A finger that goes down before the player has
// noticed it was meant for what was there before, as in a double tap, and must not dismiss it.
class Appearance {
 public:
  static constexpr float NoticeTime = 0.5f;  // seconds

  void Restart() { start = Time::UnscaledNow(); }
  bool IsNoticed() const { return Time::UnscaledNow() - start >= NoticeTime; }

 private:
  double start = Time::UnscaledNow();
};

}  // namespace racer::engine
