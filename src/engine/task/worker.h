#pragma once

#include "engine/loop/engine.h"
#include "engine/task/completion.h"

namespace racer::engine {

namespace detail {
// Runs the work on a worker thread. Does nothing while the engine shuts down.
void RunOnWorker(std::function<void()> work, bool isLongRunning = false);
}  // namespace detail

// Does slow work, such as reading and decoding a file, on a worker thread, and resumes on the main
// loop with its result or failure:
//   Task<Table> reading = OnWorker([path] { return ReadTable(path); });
//   const Table table = co_await reading;
// Use two statements, as above: in a single expression, g++ 12 destroys the lambda's captures
// twice. Set `isLongRunning` for work that takes seconds, such as making music: it runs on a
// separate thread, so that other work does not wait for it. The work may use only what it was given
// by value: no scene objects, Refs or managers. The engine waits for running work before it stops.
template <class Work, class Result = std::invoke_result_t<Work>>
Task<Result> OnWorker(Work work, bool isLongRunning = false) {
  using Value = typename Completion<Result>::Value;
  // Holds a pointer to the value, because a Completion returns copies, and copying a song or a
  // table takes a frame.
  Completion<std::shared_ptr<Value>> result;
  // Moves the result into the posted function, so that it is always destroyed on the main thread.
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
      isLongRunning);
  [[maybe_unused]] const std::shared_ptr<Value> value = co_await result;
  if constexpr (!std::is_void_v<Result>) co_return std::move(*value);
}

// Destroys a large object without holding up a frame.
template <class T>
void FreeOnWorker(T thing) {
  detail::RunOnWorker([thing = std::move(thing)] {});
}

}  // namespace racer::engine
