#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "engine/base/log.h"

namespace racer::app {

// Collects all errors that are logged during its lifetime, by any thread. Only one LoggedErrors may
// exist at a time.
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

  // Returns the errors since the last call.
  std::vector<std::string> Take() {
    const std::lock_guard lock(mutex);
    return std::exchange(errors, {});
  }

 private:
  std::mutex mutex;
  std::vector<std::string> errors;
};

}  // namespace racer::app
