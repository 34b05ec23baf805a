#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <optional>
#include <source_location>
#include <utility>

namespace racer::engine {

class Component;

// An awaitable coroutine of the main loop. It does not run until it is awaited or started. Write
// coroutines as named functions with value parameters, not as capturing lambdas, and keep co_await
// out of conditional expressions.
//
//   Task<> ShowThenHide(Ref<SceneObject> tip) {
//     tip->SetActive(true);
//     co_await Seconds(2);
//     if (tip) tip->SetActive(false);
//   }
//   StartTask(*this, ShowThenHide(tip));
template <class T = void>
class Task;

namespace detail {

struct PromiseBase {
  std::coroutine_handle<> waiting;
  std::exception_ptr failure;

  struct Final {
    bool await_ready() noexcept { return false; }
    template <class Promise>
    std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> self) noexcept {
      return self.promise().waiting ? self.promise().waiting : std::noop_coroutine();
    }
    void await_resume() noexcept {}
  };
  std::suspend_always initial_suspend() noexcept { return {}; }
  Final final_suspend() noexcept { return {}; }
  void unhandled_exception() { failure = std::current_exception(); }
};

template <class T>
struct Promise : PromiseBase {
  std::optional<T> value;
  Task<T> get_return_object();
  template <class U>
  void return_value(U&& result) {
    value.emplace(std::forward<U>(result));
  }
  T Take() { return std::move(*value); }
};

template <>
struct Promise<void> : PromiseBase {
  Task<void> get_return_object();
  void return_void() {}
  void Take() {}
};

}  // namespace detail

template <class T>
class [[nodiscard]] Task {
 public:
  using promise_type = detail::Promise<T>;
  using Handle = std::coroutine_handle<promise_type>;

  explicit Task(Handle handle) : handle(handle) {}
  Task(Task&& other) noexcept : handle(std::exchange(other.handle, nullptr)) {}
  Task& operator=(Task&& other) noexcept {
    std::swap(handle, other.handle);
    return *this;
  }
  ~Task() {
    if (handle) handle.destroy();
  }

  bool await_ready() const { return false; }
  std::coroutine_handle<> await_suspend(std::coroutine_handle<> caller) {
    handle.promise().waiting = caller;
    return handle;
  }
  T await_resume() {
    if (handle.promise().failure) std::rethrow_exception(handle.promise().failure);
    return handle.promise().Take();
  }

  Handle GetHandle() const { return handle; }

 private:
  Handle handle;
};

template <class T>
Task<T> detail::Promise<T>::get_return_object() {
  return Task<T>(std::coroutine_handle<Promise<T>>::from_promise(*this));
}
inline Task<void> detail::Promise<void>::get_return_object() {
  return Task<void>(std::coroutine_handle<Promise<void>>::from_promise(*this));
}

// Identifies a running task; 0 means none.
using TaskId = std::uint64_t;

// Runs the task until its first wait, then returns. The task ends silently when its owner is
// destroyed or the owner's object is deactivated. It does not start if the object is inactive.
// Failures are logged with the place that started the task.
TaskId StartTask(Component& owner, Task<> task,
                 std::source_location place = std::source_location::current());
// Without an owner, the task runs until it is done or the engine stops.
TaskId StartTask(Task<> task, std::source_location place = std::source_location::current());
void StopTask(TaskId id);  // does nothing if it has ended
bool IsTaskRunning(TaskId id);

}  // namespace racer::engine
