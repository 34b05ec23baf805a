#pragma once

#include "engine/loop/time.h"

namespace racer::engine {

// The game stands still as long as one exists: only what is unscaled, such as a message box that
// appears, still moves.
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
