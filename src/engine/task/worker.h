#pragma once

#include "engine/loop/engine.h"
#include "engine/task/completion.h"

namespace racer::engine {

namespace detail {
// Not at all while the engine ends.
void RunOnWorker(std::function<void()> work, bool isLong = false);
}  // namespace detail

// Does slow work, such as reading and decoding a file, on a worker thread and comes back to the
// main loop with its result or failure:
//   Task<Table> reading = OnWorker([path] { return ReadTable(path); });
//   const Table table = co_await reading;
// (In one expression g++ 12 destroys what the lambda has captured twice.)
// What takes seconds, such as making music, says so: it has a thread of its own, so that nothing
// else waits behind it.
// The work touches only what it was given by value: no scene object, no Ref, no manager. The engine
// waits for it before it ends.
template <class Work, class Result = std::invoke_result_t<Work>>
Task<Result> OnWorker(Work work, bool isLong = false) {
  using Value = typename Completion<Result>::Value;
  // Shared, because completions hand out copies, and a song or a table takes a frame to copy.
  Completion<std::shared_ptr<Value>> result;
  // The result leaves the worker with the post, so that it always dies here.
  detail::RunOnWorker(
      [result, work = std::move(work)]() mutable {
        try {
          std::shared_ptr<Value> value;
          if constexpr (std::is_void_v<Result>) {
            work();
          } else {
            value = std::make_shared<Value>(work());
          }
          Engine::Post([result = std::move(result), value = std::move(value)]() mutable {
            result.Set(std::move(value));
          });
        } catch (...) {
          Engine::Post([result = std::move(result), failure = std::current_exception()]() mutable {
            result.Fail(failure);
          });
        }
      },
      isLong);
  [[maybe_unused]] const std::shared_ptr<Value> value = co_await result;
  if constexpr (!std::is_void_v<Result>) co_return std::move(*value);
}

// Frees a large thing there, which would take a frame here.
template <class T>
void FreeOnWorker(T thing) {
  detail::RunOnWorker([thing = std::move(thing)] {});
}

}  // namespace racer::engine
