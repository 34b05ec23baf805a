#pragma once

#include <functional>
#include <stop_token>

#include "engine/task/task.h"

// What a task can await. Waits end on the main loop in Phase::Routines; EndOfFrame ends after
// rendering. If the task is stopped, its wait is dropped. Each wait accepts a std::stop_token: when
// a stop is requested, the wait ends with TaskCanceled.
namespace racer::engine {

// Thrown by a canceled wait. A started task that does not catch it ends silently.
class TaskCanceled : public std::exception {
 public:
  const char* what() const noexcept override { return "cancelled"; }
};

class TaskSystem;

namespace detail {

struct RunningTask;

// Keeps a suspended task in one of the TaskSystem's lists until it resumes or is destroyed.
class Wait {
 public:
  enum class Kind : std::uint8_t { Frame, Scaled, Real, EndOfFrame, Condition, Signal };
  Wait(Kind kind, double seconds, std::stop_token token);
  Wait(std::function<bool()> condition, std::stop_token token);
  // Waits until the flag is true. The flag must outlive the wait. It is checked again after other
  // tasks have run, so that their results arrive in the same frame.
  Wait(const bool& signal, std::stop_token token);
  Wait(Wait&&) = delete;
  ~Wait();
  bool await_ready() const { return token.stop_requested(); }
  void await_suspend(std::coroutine_handle<> task);
  void await_resume() const;

 private:
  friend engine::TaskSystem;
  static constexpr std::size_t None = ~std::size_t{0};
  bool IsDue();

  const Kind kind;
  double due = 0;
  std::uint64_t frame = 0;
  const bool* signal = nullptr;
  std::function<bool()> condition;
  std::stop_token token;
  std::exception_ptr failure;
  std::coroutine_handle<> suspended;
  RunningTask* task = nullptr;
  std::size_t slot = None;
};

}  // namespace detail

// NextFrame, Seconds and RealSeconds last at least until the next frame.
inline detail::Wait NextFrame(std::stop_token token = {}) {
  return {detail::Wait::Kind::Frame, 0, std::move(token)};
}
inline detail::Wait Seconds(double seconds, std::stop_token token = {}) {
  return {detail::Wait::Kind::Scaled, seconds, std::move(token)};
}
inline detail::Wait RealSeconds(double seconds, std::stop_token token = {}) {
  return {detail::Wait::Kind::Real, seconds, std::move(token)};
}
inline detail::Wait EndOfFrame(std::stop_token token = {}) {
  return {detail::Wait::Kind::EndOfFrame, 0, std::move(token)};
}
// Waits until the condition is true. It is checked once per frame, starting in the next
// Phase::Routines.
inline detail::Wait Until(std::function<bool()> condition, std::stop_token token = {}) {
  return {std::move(condition), std::move(token)};
}

}  // namespace racer::engine
