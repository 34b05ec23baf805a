#pragma once

namespace racer::engine {

// For who tells what is in the log in words of his own: as long as this exists, the console shows
// none of it.
class HiddenLog {
 public:
  HiddenLog();
  ~HiddenLog();
  HiddenLog(const HiddenLog&) = delete;
  HiddenLog& operator=(const HiddenLog&) = delete;
};

}  // namespace racer::engine
