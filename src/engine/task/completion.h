#pragma once

#include <memory>
#include <variant>
#include <vector>

#include "engine/loop/time.h"
#include "engine/task/waits.h"

// Lets tasks await results from callbacks, run concurrently, and wait with a timeout. Main thread
// only.
namespace racer::engine {

// A result that arrives once, from a callback or another task. Copies share it. Later results are
// ignored. Any number of tasks may await it, before or after it arrives.
//
//   Completion<int> chosen;
//   dialog.Open([chosen](int index) mutable { chosen.Set(index); });
//   const int index = co_await chosen;
template <class T = void>
class Completion {
 public:
  using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

  // Set, Fail and Cancel return false if there already is a result or failure.
  bool Set(Value value) {
    if (state->isDone) return false;
    state->value.emplace(std::move(value));
    return state->isDone = true;
  }
  bool Set() requires std::is_void_v<T> { return Set(Value()); }
  bool Fail(std::exception_ptr failure) {
    if (state->isDone) return false;
    state->failure = std::move(failure);
    return state->isDone = true;
  }
  bool Cancel() { return Fail(std::make_exception_ptr(TaskCanceled())); }
  bool IsDone() const { return state->isDone; }

  // Returns the result or throws the failure. Call it only when IsDone.
  T Get() const {
    if (state->failure) std::rethrow_exception(state->failure);
    if constexpr (!std::is_void_v<T>) return *state->value;
  }

  auto operator co_await() const { return Awaiter(state, {}); }
  // Stopping the token ends only this wait; other tasks can still receive the result.
  auto OrCanceled(std::stop_token token) const { return Awaiter(state, std::move(token)); }

 private:
  struct State {
    bool isDone = false;
    std::optional<Value> value;
    std::exception_ptr failure;
  };
  struct Awaiter : private detail::Wait {
    Awaiter(std::shared_ptr<State> state, std::stop_token token)
        : Wait(state->isDone, std::move(token)), state(std::move(state)) {}
    bool await_ready() const { return state->isDone || Wait::await_ready(); }
    using Wait::await_suspend;
    T await_resume() const {
      if (!state->isDone) Wait::await_resume();
      return Completion(state).Get();
    }
    std::shared_ptr<State> state;
  };
  explicit Completion(std::shared_ptr<State> state) : state(std::move(state)) {}

  std::shared_ptr<State> state = std::make_shared<State>();

 public:
  Completion() = default;
};

namespace detail {

// Starts a task with the same owner as the running task, if any.
void StartWithSameOwner(Task<> task);

// Cancels the result if the task ends without setting it, so that no other task waits forever.
template <class T>
struct CancelAtEnd {
  Completion<T> result;
  ~CancelAtEnd() { result.Cancel(); }
};

template <class T>
Task<> Deliver(Task<T> task, Completion<T> result) {
  const CancelAtEnd<T> end{result};
  try {
    if constexpr (std::is_void_v<T>) {
      co_await task;
      result.Set();
    } else {
      result.Set(co_await task);
    }
  } catch (...) {
    result.Fail(std::current_exception());
  }
}

template <class T>
struct Gathering {
  std::vector<std::optional<typename Completion<T>::Value>> results;
  std::size_t missing = 0;
  Completion<> done;
};

template <class T>
Task<> Gather(Task<T> task, std::shared_ptr<Gathering<T>> into, std::size_t index) {
  try {
    if constexpr (std::is_void_v<T>) {
      co_await task;
    } else {
      into->results[index].emplace(co_await task);
    }
    if (--into->missing == 0) into->done.Set();
  } catch (...) {
    into->done.Fail(std::current_exception());
  }
}

template <class T>
std::shared_ptr<Gathering<T>> GatherAll(std::vector<Task<T>> tasks) {
  auto all = std::make_shared<Gathering<T>>();
  all->results.resize(tasks.size());
  all->missing = tasks.size();
  for (std::size_t i = 0; i < tasks.size(); ++i)
    StartWithSameOwner(Gather(std::move(tasks[i]), all, i));
  if (tasks.empty()) all->done.Set();
  return all;
}

}  // namespace detail

// Starts the task now. It runs concurrently with the caller and has the same owner. Its result can
// be awaited later.
template <class T>
Completion<T> RunConcurrently(Task<T> task) {
  Completion<T> result;
  detail::StartWithSameOwner(detail::Deliver(std::move(task), result));
  return result;
}

// Runs all tasks concurrently. Waits until all are done or one has failed; after a failure, the
// other tasks continue, but their results are ignored. Results are in the order of the tasks.
inline Task<> WhenAll(std::vector<Task<>> tasks) {
  const auto all = detail::GatherAll(std::move(tasks));
  co_await all->done;
}
template <class T>
Task<std::vector<T>> WhenAll(std::vector<Task<T>> tasks) {
  const auto all = detail::GatherAll(std::move(tasks));
  co_await all->done;
  std::vector<T> results;
  for (std::optional<T>& result : all->results) results.push_back(std::move(*result));
  co_return results;
}

// Waits for the result, but no longer than `seconds` of scaled time. Returns nothing on a timeout.
// The work itself is not canceled.
template <class T>
Task<std::optional<typename Completion<T>::Value>> WithTimeout(Completion<T> work, double seconds) {
  std::function<bool()> isOver = [work, end = Time::Now() + seconds] {
    return work.IsDone() || Time::Now() >= end;
  };
  co_await Until(std::move(isOver));
  if (!work.IsDone()) co_return std::nullopt;
  if constexpr (std::is_void_v<T>) {
    work.Get();
    co_return std::monostate();
  } else {
    co_return work.Get();
  }
}

}  // namespace racer::engine
