#pragma once

#include "engine/loop/time.h"

namespace racer::engine {

// Freezes the game while an instance exists. Only unscaled time continues, so that a message box
// can still appear.
class TimeFreeze {
 public:
  TimeFreeze() {
    if (count++ == 0) Time::SetScale(0);
  }
  ~TimeFreeze() {
    if (--count == 0) Time::SetScale(1);
  }
  TimeFreeze(const TimeFreeze&) = delete;
  TimeFreeze& operator=(const TimeFreeze&) = delete;

 private:
  static inline int count = 0;
};

}  // namespace racer::engine
