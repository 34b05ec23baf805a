#pragma once

#include "engine/loop/time.h"

namespace racer::engine {

// Freezes the game while an instance exists. Only unscaled time continues, so that a message box
// can still appear.
class Standstill {
 public:
  Standstill() {
    if (count++ == 0) Time::SetScale(0);
  }
  ~Standstill() {
    if (--count == 0) Time::SetScale(1);
  }
  Standstill(const Standstill&) = delete;
  Standstill& operator=(const Standstill&) = delete;

 private:
  static inline int count = 0;
};

}  // namespace racer::engine
