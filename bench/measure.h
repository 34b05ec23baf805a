#pragma once

#include <fmt/core.h>

#include <atomic>
#include <chrono>
#include <cstddef>

#include "engine/loop/time.h"

// What the benchmarks share: each is one program that includes this once. Values are printed beside
// limits measured in the same run, and the program fails when one is over.

extern "C" void* __libc_malloc(std::size_t size);

namespace racer::bench {

inline std::atomic<std::size_t> allocations = 0;  // of the whole process so far
inline bool isWithinLimits = true;

inline void Report(const char* what, double value, double limit) {
  const bool isGood = value <= limit;
  isWithinLimits &= isGood;
  fmt::print("{:<52} {:8.3f}   limit {:5.2f}   {}\n", what, value, limit, isGood ? "ok" : "OVER");
}

// Of this thread alone: other programs on the machine don't count.
inline double GetProcessorTime() { return engine::Time::Worked(); }

// The best of several runs: other programs on the machine only ever add time. The action may take
// the run's number.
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

// operator new comes here too.
extern "C" void* malloc(std::size_t size) {
  ++racer::bench::allocations;
  return __libc_malloc(size);
}
