#pragma once

#include <chrono>
#include <map>
#include <string>

namespace racer::test {

// Lets the server and network threads work between two frames of a game that runs faster than real
// time. Waits at least as long as given, then until the other threads are idle.
void WaitForOtherThreads(std::chrono::microseconds least);

// Estimates how long a busy machine has delayed this process since the object was created. Tests
// that measure durations subtract the delay.
class SchedulingDelay {
 public:
  SchedulingDelay() : before(ReadWaits()) {}
  std::chrono::duration<double> Get() const;

 private:
  // How long each thread has waited for a processor.
  using Waits = std::map<std::string, std::chrono::nanoseconds>;
  static Waits ReadWaits();

  const Waits before;
};

}  // namespace racer::test
