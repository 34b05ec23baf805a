#pragma once

namespace racer::engine {

// Keeps log lines off the console during its lifetime, for a caller that prints the problems in its
// own format.
class HiddenLog {
 public:
  HiddenLog();
  ~HiddenLog();
  HiddenLog(const HiddenLog&) = delete;
  HiddenLog& operator=(const HiddenLog&) = delete;
};

}  // namespace racer::engine
