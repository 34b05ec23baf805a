#pragma once

#include <string>

#include "engine/data/format.h"

namespace racer::progression {

// Tells the server which pages players open:
//   PageOpenReport::Report("open_shop_{0}", window);
class PageOpenReport {
 public:
  template <class... Args>
  static void Report(std::string_view page, const Args&... args) {
    Send(engine::Format(page, args...));
  }

 private:
  static void Send(const std::string& page);
};

}  // namespace racer::progression
