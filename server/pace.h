#pragma once

#include <algorithm>
#include <chrono>

#include "engine/loop/time.h"

namespace racer::server {

// A rate limiter that allows a burst after a pause.
class Pace {
 public:
  using Clock = std::chrono::steady_clock;
  // `allowance` is the time that can be used in a burst.
  explicit Pace(Clock::duration allowance) : allowance(allowance) {}

  // Adds the time that was used. Returns when the next use is allowed, which may be in the past.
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

// Returns the CPU time of the calling thread.
inline std::chrono::nanoseconds GetWorkingTime() {
  return std::chrono::round<std::chrono::nanoseconds>(
      std::chrono::duration<double>(engine::Time::Worked()));
}

}  // namespace racer::server
