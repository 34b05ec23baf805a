#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "engine/base/log.h"

namespace racer::app {

// Hears all errors that are logged as long as it exists, from any thread. One at a time.
class LoggedErrors {
 public:
  LoggedErrors() {
    engine::SetLogListener([this](engine::LogLevel level, std::string_view text) {
      if (level != engine::LogLevel::Error) return;
      const std::lock_guard lock(mutex);
      errors.emplace_back(text);
    });
  }
  ~LoggedErrors() { engine::SetLogListener(nullptr); }
  LoggedErrors(const LoggedErrors&) = delete;
  LoggedErrors& operator=(const LoggedErrors&) = delete;

  // Since the last time.
  std::vector<std::string> Take() {
    const std::lock_guard lock(mutex);
    return std::exchange(errors, {});
  }

 private:
  std::mutex mutex;
  std::vector<std::string> errors;
};

}  // namespace racer::app
