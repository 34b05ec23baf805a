#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/task/task.h"

// What a task can wait for. All waits end on the main loop, in the phase of routines (EndOfFrame
// after rendering). A wait whose task was ended is forgotten.
namespace racer::engine {

namespace detail {
// Keeps a suspended task in one of the scheduler's lists; taken out when it resumes or is
// destroyed.
class Wait {
 public:
  enum class Kind { Frame, Scaled, Real, EndOfFrame, Condition };
  Wait(Kind kind, double seconds, std::function<bool()> condition = nullptr);
  Wait(Wait&&) = delete;
  ~Wait();
  bool await_ready() const noexcept { return false; }
  void await_suspend(std::coroutine_handle<> task);
  void await_resume() const noexcept {}

 private:
  friend class TaskSystem;
  Kind kind;
  double due;
  std::function<bool()> condition;
  std::coroutine_handle<> waiting;
};
}  // namespace detail

inline detail::Wait NextFrame() { return {detail::Wait::Kind::Frame, 0}; }
inline detail::Wait Seconds(double seconds) { return {detail::Wait::Kind::Scaled, seconds}; }
inline detail::Wait RealSeconds(double seconds) { return {detail::Wait::Kind::Real, seconds}; }
inline detail::Wait EndOfFrame() { return {detail::Wait::Kind::EndOfFrame, 0}; }
// Tested once a frame, the first time at once in the next routines phase.
inline detail::Wait Until(std::function<bool()> condition) {
  return {detail::Wait::Kind::Condition, 0, std::move(condition)};
}

}  // namespace racer::engine
