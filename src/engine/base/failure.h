#pragma once

#include <functional>
#include <string_view>

namespace racer::engine {

// Each hook, callback, tween step, task and push handler runs inside Guard, which logs an exception
// with its place, so that the next one can go on.
using FailureHandler = std::function<void(std::string_view place, std::string_view what)>;

// Called after a failure is logged; tests install one that fails the test. Returns the old one.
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
