#pragma once

#include <chrono>
#include <map>
#include <string>

namespace racer::test {

// Between two frames of a game that runs faster than time: the server and the network have so long,
// and as long as they still have something to do. On a busy machine that takes a while.
void LetOthersWork(std::chrono::microseconds least);

// How late a busy machine has made this process since then. Who measures how long something takes
// leaves it out.
class Lateness {
 public:
  Lateness() : before(ReadWaits()) {}
  std::chrono::duration<double> Get() const;

 private:
  // How long each thread has waited for a processor.
  using Waits = std::map<std::string, std::chrono::nanoseconds>;
  static Waits ReadWaits();

  const Waits before;
};

}  // namespace racer::test
