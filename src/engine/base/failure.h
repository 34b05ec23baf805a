#pragma once

#include <functional>
#include <string_view>

namespace racer::engine {

// Failures stay small: each hook, callback, tween step, task and push handler runs inside Guard,
// which logs what went wrong with its place and lets the next one go on.
using FailureHandler = std::function<void(std::string_view place, std::string_view what)>;

// Called beside the log line; tests install one that fails the test. Returns the earlier handler.
FailureHandler SetFailureHandler(FailureHandler handler);

// Reports the exception being handled; call it only inside a catch block.
void ReportFailure(std::string_view place);

template <class Action>
bool Guard(std::string_view place, Action&& action) {
  try {
    action();
    return true;
  } catch (...) {
    ReportFailure(place);
    return false;
  }
}

}  // namespace racer::engine
