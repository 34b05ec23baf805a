#pragma once

#include <fmt/core.h>

#include <atomic>
#include <chrono>
#include <cstddef>

#include "engine/loop/time.h"

// Shared by the benchmarks. Each benchmark is a program with one source file, which includes this.
// Report prints a value beside its limit, and the program fails if any value exceeds its limit.

extern "C" void* __libc_malloc(std::size_t size);

namespace racer::bench {

inline std::atomic<std::size_t> allocations = 0;  // of the whole process so far
inline bool isWithinLimits = true;

inline void Report(const char* what, double value, double limit) {
  const bool isGood = value <= limit;
  isWithinLimits &= isGood;
  fmt::print("{:<52} {:8.3f}   limit {:5.2f}   {}\n", what, value, limit, isGood ? "ok" : "OVER");
}

// Returns the seconds of processor time of this thread, which other programs do not affect.
inline double GetProcessorTime() { return engine::Time::Worked(); }

// Returns the shortest time of several runs, in seconds. Other programs on the machine can only add
// time. The action may accept the run's number.
template <class Action>
double TakeTime(Action&& action) {
  double best = 1e9;
  for (int run = 0; run < 30; ++run) {
    const auto start = std::chrono::steady_clock::now();
    if constexpr (std::is_invocable_v<Action, int>) {
      action(run);
    } else {
      action();
    }
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    best = std::min(best, taken.count());
  }
  return best;
}

}  // namespace racer::bench

// Also called by operator new.
extern "C" void* malloc(std::size_t size) {
  ++racer::bench::allocations;
  return __libc_malloc(size);
}
