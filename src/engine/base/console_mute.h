#pragma once

namespace racer::engine {

// Keeps log lines off the console during its lifetime, for a caller that prints the problems in its
// own format.
class ConsoleMute {
 public:
  ConsoleMute();
  ~ConsoleMute();
  ConsoleMute(const ConsoleMute&) = delete;
  ConsoleMute& operator=(const ConsoleMute&) = delete;
};

}  // namespace racer::engine
