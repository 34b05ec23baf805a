/*
 * Runs the coroutines of the main loop. Start wraps a task and runs it to its first wait; the wait
 * then enters itself in a list, and OnPhase resumes the waits that are due. `current` is the task
 * whose code is running, which gives new waits their task and concurrent tasks their owner. Waits
 * live inside the coroutines and are listed by plain pointer, so a destroyed wait has to clear its
 * slot. Stopping a task only marks it, and FreeEnded destroys it later.
 */
#include <boost/asio/post.hpp>
#include <boost/asio/thread_pool.hpp>

#include "engine/base/log.h"
#include "engine/loop/system.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_object.h"
#include "engine/task/completion.h"
#include "engine/task/worker.h"

namespace racer::engine {
namespace detail {

// A started task and its owner.
struct RunningTask {
  TaskId id;
  Task<> task;
  std::string place;
  // Tells a task that never had an owner from one whose owner is gone; `owner` is null in both
  // cases.
  bool hasOwner = false;
  Ref<Component> owner;
  // The owner's count when the task started. Even if the object is active again by now, a changed
  // count ends the task.
  std::uint32_t deactivations = 0;
  int depth = 0;  // above 0 while its code runs
  bool isStopped = false;

  bool ShouldContinue() const {
    return !isStopped &&
           (!hasOwner || (owner && owner->GetObject().GetDeactivationCount() == deactivations));
  }
  bool IsOver() const { return task.GetHandle().done() || !ShouldContinue(); }
};

}  // namespace detail

using detail::RunningTask;
using detail::Wait;

// Starts, resumes and ends the tasks.
class TaskSystem final : public SystemOf<TaskSystem> {
 public:
  TaskId Start(Task<> task, const RunningTask* peer, Component* owner, std::string place) {
    auto started = std::make_unique<RunningTask>(++lastId, std::move(task), std::move(place));
    if (peer) {
      // Copies the peer's count instead of reading the current one, so a deactivation that ends
      // the peer ends this task too.
      started->hasOwner = peer->hasOwner;
      started->owner = peer->owner;
      started->deactivations = peer->deactivations;
    } else if (owner) {
      started->hasOwner = true;
      started->owner = owner;
      started->deactivations = owner->GetObject().GetDeactivationCount();
    }
    // The task is allocated separately, so the reference stays valid when its code starts further
    // tasks and the vector grows.
    RunningTask& running = *tasks.emplace_back(std::move(started));
    const TaskId id = running.id;
    Resume(running, running.task.GetHandle());
    return id;
  }

  RunningTask* Find(TaskId id) const {
    const auto at =
        std::lower_bound(tasks.begin(), tasks.end(), id,
                         [](const auto& task, TaskId wanted) { return task->id < wanted; });
    // A task that has ended but is not freed yet counts as not found.
    return at != tasks.end() && (*at)->id == id && !(*at)->IsOver() ? at->get() : nullptr;
  }

  void Add(Wait& wait) {
    wait.task = current;
    wait.slot = ListOf(wait).size();
    ListOf(wait).push_back(&wait);
  }
  // Leaves a gap instead of erasing, because ResumeDue may be going through the list and other
  // waits rely on their slots.
  void Remove(Wait& wait) { ListOf(wait)[wait.slot] = nullptr; }

  // Frees tasks that have ended or lost their owner. Repeats this, because the destructors of their
  // local variables may end or start other tasks.
  void FreeEnded() {
    std::vector<std::unique_ptr<RunningTask>> ended;
    // A task whose code is running must not be destroyed, even if it is already stopped.
    const auto isOver = [](const auto& task) { return task->depth == 0 && task->IsOver(); };
    while (std::ranges::any_of(tasks, isOver)) {
      // A stable partition keeps the order by id, which the binary search in Find needs.
      const auto rest = std::stable_partition(tasks.begin(), tasks.end(), std::not_fn(isOver));
      ended.assign(std::move_iterator(rest), std::move_iterator(tasks.end()));
      tasks.erase(rest, tasks.end());
      // Destroys the tasks only after they have left the list, as their destructors may change it.
      ended.clear();
    }
  }

  void OnPhase(Phase phase) override {
    FreeEnded();
    if (phase == Phase::EndOfFrame) {
      ResumeDue(endOfFrame, false);
      return;
    }
    ResumeDue(waits, false);
    // Repeats for signals only, so that a result set by a resumed task reaches its awaiter in the
    // same frame. If A waits for B and B for C, each round wakes the next one.
    while (ResumeDue(waits, true)) {
    }
  }

  void OnStop() override {
    if (workers) {
      // Waits for posted work to finish before the tasks are destroyed.
      workers->join();
      longWorker->join();
    }
    for (const auto& task : tasks) task->isStopped = true;
    FreeEnded();
  }

  void RunOnWorker(std::function<void()> work, bool isLongRunning) {
    if (!workers) {
      workers.emplace(WorkerCount);
      // Long work has a single thread of its own, so it runs one job after another and does not
      // block the threads for short work.
      longWorker.emplace(1);
    }
    boost::asio::post(isLongRunning ? *longWorker : *workers, std::move(work));
  }
  const RunningTask* GetCurrent() const { return current; }

 private:
  std::vector<Wait*>& ListOf(const Wait& wait) {
    return wait.kind == Wait::Kind::EndOfFrame ? endOfFrame : waits;
  }

  void Resume(RunningTask& task, std::coroutine_handle<> handle) {
    // Calls can nest: a task that starts another is current again once that one reaches its first
    // wait.
    RunningTask* const caller = std::exchange(current, &task);
    ++task.depth;
    handle.resume();
    --task.depth;
    current = caller;
    // The resumed handle may belong to an inner coroutine, so the outermost one is asked whether
    // the whole task is done.
    if (task.task.GetHandle().done()) ReportEnd(task);
  }

  static void ReportEnd(RunningTask& task) {
    try {
      task.task.await_resume();
    } catch (const TaskCanceled&) {
      // The task was canceled on purpose, which is no failure.
    } catch (...) {
      ReportFailure("task started at " + task.place);
    }
  }

  // Resumes the waits that are due by now. Returns whether there were any.
  bool ResumeDue(std::vector<Wait*>& list, bool onlySignals) {
    bool hasResumed = false;
    // The count is fixed beforehand, so waits added by resumed tasks are left for a later round.
    // Indexes stay valid when the list grows.
    for (std::size_t i = 0, count = list.size(); i < count; ++i) {
      Wait* wait = list[i];
      if (!wait || (onlySignals && !wait->signal) || !wait->task->ShouldContinue() ||
          !wait->IsDue()) {
        continue;
      }
      list[i] = nullptr;
      // Must come before Resume, which can destroy the wait; its destructor then leaves the list
      // alone.
      wait->slot = Wait::None;
      Resume(*wait->task, wait->suspended);
      hasResumed = true;
    }
    std::erase(list, nullptr);
    // Closing the gaps moves entries: after a gap at 1, the wait from slot 2 is now in slot 1.
    for (std::size_t i = 0; i < list.size(); ++i) list[i]->slot = i;
    return hasResumed;
  }

  std::vector<std::unique_ptr<RunningTask>> tasks;  // sorted by id
  std::vector<Wait*> waits, endOfFrame;
  RunningTask* current = nullptr;
  TaskId lastId = 0;
  static constexpr int WorkerCount = 2;
  std::optional<boost::asio::thread_pool> workers, longWorker;
};
RACER_SYSTEM(TaskSystem, Phase::Routines, Phase::EndOfFrame);

// Ends tasks before their owners are freed, because their locals may still use the owner.
[[maybe_unused]] const bool endsBeforeOwners = RunBeforeFreeing([] {
  if (TaskSystem::Exists()) TaskSystem::Instance().FreeEnded();
});

namespace detail {

Wait::Wait(Kind kind, double seconds, std::stop_token token)
    : kind(kind),
      due((kind == Kind::Real ? Time::SinceStart() : Time::Now()) + seconds),
      frame(Time::FrameCount()),
      token(std::move(token)) {}
Wait::Wait(std::function<bool()> condition, std::stop_token token)
    : kind(Kind::Condition), condition(std::move(condition)), token(std::move(token)) {}
// Keeps the address of the signal, which must outlive the wait.
Wait::Wait(const bool& signal, std::stop_token token)
    : kind(Kind::Signal), signal(&signal), token(std::move(token)) {}

Wait::~Wait() {
  // The slot is set only while the wait is listed, for example when its task is freed in the
  // middle of waiting.
  if (slot != None && TaskSystem::Exists()) TaskSystem::Instance().Remove(*this);
}

void Wait::await_suspend(std::coroutine_handle<> handle) {
  suspended = handle;
  TaskSystem::Instance().Add(*this);
}

void Wait::await_resume() const {
  if (failure) std::rethrow_exception(failure);
  if (token.stop_requested()) throw TaskCanceled();
}

bool Wait::IsDue() {
  // Tolerance for rounded frame lengths, which would otherwise make some waits one frame longer.
  constexpr double rounding = 1e-5;
  if (token.stop_requested()) return true;
  switch (kind) {
    case Kind::Frame:
      return Time::FrameCount() > frame;
    case Kind::Scaled:
      // The frame check makes even a wait of 0 seconds last until a later frame.
      return Time::FrameCount() > frame && Time::Now() >= due - rounding;
    case Kind::Real:
      return Time::FrameCount() > frame && Time::SinceStart() >= due - rounding;
    case Kind::EndOfFrame:
      return true;
    case Kind::Signal:
      return *signal;
    case Kind::Condition:
      break;
  }
  try {
    return condition();
  } catch (...) {
    // Kept for await_resume, which throws it inside the waiting task instead of in the main loop.
    failure = std::current_exception();
    return true;
  }
}

void StartWithSameOwner(Task<> task) {
  TaskSystem& system = TaskSystem::Instance();
  // Outside of a task there is no current one, and the new task gets no owner.
  system.Start(std::move(task), system.GetCurrent(), nullptr, {});
}

void RunOnWorker(std::function<void()> work, bool isLongRunning) {
  if (TaskSystem::Exists()) TaskSystem::Instance().RunOnWorker(std::move(work), isLongRunning);
}

}  // namespace detail

namespace {

std::string PlaceText(const std::source_location& place) {
  const std::string_view file = place.file_name();
  // Without a slash, rfind returns npos, and adding 1 wraps to 0, which keeps the whole name.
  return fmt::format("{}:{}", file.substr(file.rfind('/') + 1), place.line());
}

}  // namespace

TaskId StartTask(Component& owner, Task<> task, std::source_location place) {
  if (!owner.GetObject().IsActiveInHierarchy()) {
    LogWarning(fmt::format("{} is inactive; its task of {} does not start", owner.GetName(),
                           PlaceText(place)));
    return 0;
  }
  return TaskSystem::Instance().Start(std::move(task), nullptr, &owner, PlaceText(place));
}
TaskId StartTask(Task<> task, std::source_location place) {
  return TaskSystem::Instance().Start(std::move(task), nullptr, nullptr, PlaceText(place));
}

void StopTask(TaskId id) {
  // A task that stops itself still runs on to its next wait.
  if (RunningTask* task = TaskSystem::Instance().Find(id)) task->isStopped = true;
}

bool IsTaskRunning(TaskId id) { return TaskSystem::Instance().Find(id) != nullptr; }

}  // namespace racer::engine
