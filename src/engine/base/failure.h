#pragma once

#include <functional>
#include <string_view>

namespace racer::engine {

// Receives the exceptions that the engine has caught. Each hook, callback, tween step, task and
// push handler runs inside Guard, so that an exception in one of them does not stop the others.
using FailureHandler = std::function<void(std::string_view place, std::string_view what)>;

// Sets the handler that is called after an exception is logged, and returns the previous handler.
// Tests install a handler that fails the test.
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
