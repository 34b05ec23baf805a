#pragma once

#include <fmt/core.h>

#include <atomic>
#include <chrono>
#include <cstddef>

#include "engine/loop/time.h"

// For all benchmarks. Each benchmark is a program with a single source file. This header makes the
// program count its calls of malloc.

extern "C" void* __libc_malloc(std::size_t size);

namespace racer::bench {

inline std::atomic<std::size_t> allocations = 0;  // in all threads, since the start
inline bool countsAllocations = true;             // counting slows down many threads
inline bool isWithinLimits = true;                // set by Report; decides the exit code

// Prints the value beside its limit, which it must not exceed.
inline void Report(const char* what, double value, double limit) {
  const bool isGood = value <= limit;
  isWithinLimits &= isGood;
  fmt::print("{:<52} {:8.3f}   limit {:5.2f}   {}\n", what, value, limit, isGood ? "ok" : "OVER");
}

// Returns the processor time of this thread in seconds. Other programs do not affect it.
inline double GetProcessorTime() { return engine::Time::Worked(); }

// Runs the action 30 times and returns the shortest time in seconds, because other programs can
// only make it longer. The action may have a parameter for the number of the run.
template <class Action>
double MeasureTime(Action&& action) {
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
  if (racer::bench::countsAllocations) ++racer::bench::allocations;
  return __libc_malloc(size);
}
