#pragma once

#include <algorithm>
#include <chrono>

#include "engine/loop/time.h"

namespace racer::server {

// How often somebody is heard: as he likes for a while, then only as often as others can bear.
class Pace {
 public:
  using Clock = std::chrono::steady_clock;
  // What he may use up at once.
  explicit Pace(Clock::duration allowance) : allowance(allowance) {}

  // He has used so much more. Gives when he is heard again; that may be past.
  Clock::time_point Use(Clock::duration time) {
    next = std::max(next, Clock::now() - allowance) + time;
    return next;
  }
  Clock::time_point GetNext() const { return next; }
  bool IsFree() const { return next <= Clock::now(); }

 private:
  Clock::duration allowance;
  Clock::time_point next;
};

// What the calling thread has worked so far.
inline std::chrono::nanoseconds GetWorkingTime() {
  return std::chrono::round<std::chrono::nanoseconds>(
      std::chrono::duration<double>(engine::Time::Worked()));
}

}  // namespace racer::server
