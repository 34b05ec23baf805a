/*
 * Checks how coroutine tasks start, wait, end, fail and get cancelled as the engine advances frame
 * by frame. Tasks write to a shared journal, also when their local variables are destroyed, and
 * tests compare it between runs to see in which frame something happened. Tasks started with an
 * owner end with its object, while those started without one keep running. Completions, timeouts,
 * stop tokens, worker threads and load tickets are tested on top of these basics.
 */
#include "engine/task/task.h"

#include <thread>

#include "engine/task/completion.h"
#include "engine/task/load_ticket.h"
#include "engine/task/worker.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

using Lines = std::vector<std::string>;
Lines journal;

class Owner : public Component {
 public:
  // Load tickets use this counter to tell which of them is the newest.
  std::uint32_t loads = 0;
};

// Records the destruction of the task's local variables.
struct Leaving {
  std::string text;
  ~Leaving() { journal.push_back(text); }
};

class TaskTest : public test::EngineTest {
 protected:
  TaskTest() { journal.clear(); }
  static Lines Journal() { return std::exchange(journal, {}); }
  Owner& owner = SceneObject::Create("owner").AddComponent<Owner>();
};

Task<> Say(std::string text) {
  journal.push_back(text);
  co_return;
}

Task<> Steps() {
  journal.push_back("start");
  co_await NextFrame();
  journal.push_back("next frame");
  co_await Seconds(0.5);
  journal.push_back("half a second");
  co_await RealSeconds(0.5);
  journal.push_back("half a real second");
  co_await EndOfFrame();
  journal.push_back("end of frame");
}

// Starting runs the task up to its first wait, before any frame.
TEST_F(TaskTest, RunsToFirstWaitThenByItsClocks) {
  const TaskId id = StartTask(owner, Steps());
  EXPECT_EQ(Journal(), Lines{"start"});
  RunFrames(1);
  EXPECT_EQ(Journal(), Lines{"next frame"});
  Time::SetScale(0.5f);
  // At half speed, 0.5 seconds of game time take a full real second, so 0.95 is too short and the
  // next 0.05 completes it.
  Run(0.95);
  EXPECT_EQ(Journal(), Lines{});
  Run(0.05);
  EXPECT_EQ(Journal(), Lines{"half a second"});
  Time::SetScale(0);
  // Game time stands still now, but real seconds go on: 29 frames of 1/60 second fall short of 0.5
  // and the 30th reaches it. The end of that same frame then resumes the task once more.
  Run(29 / 60.0);
  EXPECT_EQ(Journal(), Lines{});
  EXPECT_TRUE(IsTaskRunning(id));
  RunFrames(1);
  EXPECT_EQ(Journal(), (Lines{"half a real second", "end of frame"}));
  EXPECT_FALSE(IsTaskRunning(id));
}

// Never returns by itself, so its "left" line appears only when the task is ended from outside.
Task<> Forever(std::string name) {
  const Leaving leaving{name + " left"};
  while (true) {
    co_await NextFrame();
    journal.push_back(name);
  }
}

// The guard writes to the owner while the task is being torn down, so the owner's memory must
// still be there when its tasks end.
Task<> Tidy(Owner* owner) {
  struct Guard {
    Owner* owner;
    ~Guard() { owner->loads = 0; }
  } guard{owner};
  co_await Seconds(100);
}

TEST_F(TaskTest, EndsSilentlyWithItsOwner) {
  Owner& other = SceneObject::Create("other", &owner.GetObject()).AddComponent<Owner>();
  StartTask(owner, Forever("a"));
  StartTask(other, Forever("b"));
  const TaskId c = StartTask(owner, Forever("c"));
  RunFrames(1);
  EXPECT_EQ(Journal(), (Lines{"a", "b", "c"}));
  StopTask(c);
  owner.SetEnabled(false);  // stops no task, because tasks depend on the object only
  RunFrames(1);
  EXPECT_EQ(Journal(), (Lines{"c left", "a", "b"}));
  // Switching the object off ends its task for good. Switching it on again does not bring the task
  // back.
  other.GetObject().SetActive(false);
  other.GetObject().SetActive(true);
  RunFrames(1);
  EXPECT_EQ(Journal(), (Lines{"b left", "a"}));
  StartTask(owner, Tidy(&owner));
  Destroy(&owner.GetObject());
  RunFrames(1);
  EXPECT_EQ(Journal(), Lines{"a left"});
}

TEST_F(TaskTest, DoesNotStartOnAnInactiveObject) {
  owner.GetObject().SetActive(false);
  // The id 0 means that no task was started, and the body has not run at all.
  EXPECT_EQ(StartTask(owner, Say("never")), 0u);
  EXPECT_EQ(Journal(), Lines{});
}

Task<> EndOwner(Ref<Owner> owner) {
  const Leaving leaving{"left"};
  // The task is still running here, so it goes on to its next wait and is ended there. Its locals
  // are destroyed then, not in the middle of this call.
  Destroy(&owner->GetObject());
  journal.push_back("destroyed");
  co_await NextFrame();
  journal.push_back("never");
}

TEST_F(TaskTest, MayDestroyItsOwner) {
  StartTask(owner, EndOwner(&owner));
  RunFrames(2);
  EXPECT_EQ(Journal(), (Lines{"destroyed", "left"}));
}

Task<int> Number(int value, double delay) {
  // Without a delay there is no wait at all, and the result or the exception comes at once.
  if (delay > 0) co_await Seconds(delay);
  if (value < 0) throw std::runtime_error("negative");
  co_return value;
}

Task<> Fail() {
  co_await NextFrame();
  // The exception passes from the inner task into this one and, uncaught, ends it as a failure.
  co_await Number(-1, 0);
}

TEST_F(TaskTest, FailuresAreLoggedWithSourceLocation) {
  StartTask(Fail());
  StartTask(owner, Forever("a"));
  RunFrames(1);
  const Lines failures = TakeFailures();
  ASSERT_EQ(failures.size(), 1u);
  // The report names the place where the outer task was started, followed by the error's own text.
  // The other task goes on unharmed.
  EXPECT_TRUE(failures[0].starts_with("task started at task_test.cpp:")) << failures[0];
  EXPECT_TRUE(failures[0].ends_with(": negative")) << failures[0];
  EXPECT_EQ(Journal(), Lines{"a"});
}

Task<> Await(std::string name, Completion<int> result) {
  const int value = co_await result;
  journal.push_back(fmt::format("{} got {}", name, value));
}

TEST_F(TaskTest, CompletionPassesFirstResultToAllWaiters) {
  Completion<int> result;
  StartTask(owner, Await("a", result));
  StartTask(Await("b", result));
  StartTask(Await("c", result));
  RunFrames(2);
  EXPECT_EQ(Journal(), Lines{});
  // Ends the first waiter before the result arrives, so only "b" and "c" may receive it.
  owner.GetObject().SetActive(false);
  EXPECT_TRUE(result.Set(1));
  // The first result wins: later attempts to set or cancel return false and change nothing.
  EXPECT_FALSE(result.Set(2));
  EXPECT_FALSE(result.Cancel());
  EXPECT_EQ(Journal(), Lines{});  // waiting tasks do not continue inside Set
  RunFrames(1);
  EXPECT_EQ(Journal(), (Lines{"b got 1", "c got 1"}));
  // When the result is already there, awaiting it does not cost a frame.
  StartTask(Await("late", result));
  EXPECT_EQ(Journal(), Lines{"late got 1"});
}

// Records the values or the error together with the game time that the wait took.
Task<> Report(std::string name, Task<std::vector<int>> all) {
  const double start = Time::Now();
  std::string text;
  try {
    for (int value : co_await all) text += fmt::format(" {}", value);
  } catch (const TaskCanceled&) {
    text = " cancelled";
  } catch (const std::exception& e) {
    text = fmt::format(" {}", e.what());
  }
  journal.push_back(fmt::format("{}:{} after {:.1f}", name, text, Time::Now() - start));
}

std::vector<Task<int>> Numbers(std::initializer_list<std::pair<int, double>> values) {
  std::vector<Task<int>> tasks;
  for (const auto& [value, delay] : values) tasks.push_back(Number(value, delay));
  return tasks;
}

TEST_F(TaskTest, WhenAllWaitsForTheLastOrTheFirstFailure) {
  // Values keep the order of the tasks, not the order in which they finish: 2 is ready first but
  // is listed second. An empty list completes at once, and a failure after 0.2 seconds does not
  // wait for the task of 5 seconds.
  StartTask(owner, Report("all", WhenAll(Numbers({{1, 0.3}, {2, 0}, {3, 0.1}}))));
  StartTask(owner, Report("none", WhenAll(Numbers({}))));
  StartTask(owner, Report("bad", WhenAll(Numbers({{1, 5}, {-2, 0.2}}))));
  Run(1);
  EXPECT_EQ(Journal(),
            (Lines{"none: after 0.0", "bad: negative after 0.2", "all: 1 2 3 after 0.3"}));
}

Task<> Race(Completion<int> work) {
  // The result is empty if the time ran out first.
  const auto inTime = co_await WithTimeout(work, 0.5);
  journal.push_back(inTime ? fmt::format("{} in time", *inTime) : "expired");
}

TEST_F(TaskTest, TimeoutReportsExpiryAndWorkContinues) {
  StartTask(Race(RunConcurrently(Number(1, 0.2))));
  // This work takes 0.7 seconds, so the wait expires at 0.5. Only the wait is given up: after 0.8
  // seconds in total, the result is there.
  const Completion<int> late = RunConcurrently(Number(2, 0.7));
  StartTask(Race(late));
  Run(0.6);
  EXPECT_EQ(Journal(), (Lines{"1 in time", "expired"}));
  Run(0.2);
  EXPECT_EQ(late.Get(), 2);
}

Task<> Cancelable(std::string wait, std::stop_token token, Completion<int> result) {
  try {
    if (wait == "frame") co_await NextFrame(token);
    if (wait == "seconds") co_await Seconds(100, token);
    if (wait == "result") co_await result.OrCanceled(token);
    journal.push_back(wait + " ended");
  } catch (const TaskCanceled&) {
    journal.push_back(wait + " cancelled");
  }
}

TEST_F(TaskTest, StopTokenCancelsWaits) {
  std::stop_source source;
  Completion<int> result;
  StartTask(Cancelable("seconds", source.get_token(), result));
  StartTask(Cancelable("result", source.get_token(), result));
  source.request_stop();
  // The token is already stopped, so this wait throws at once. The two tasks that were already
  // waiting learn of it in the next frame.
  StartTask(Cancelable("frame", source.get_token(), result));
  EXPECT_EQ(Journal(), Lines{"frame cancelled"});
  RunFrames(1);
  EXPECT_EQ(Journal(), (Lines{"seconds cancelled", "result cancelled"}));
  // Cancelling a wait leaves the completion itself open for others.
  EXPECT_FALSE(result.IsDone());
}

Task<> Compute() {
  const std::thread::id main = std::this_thread::get_id();
  const bool wasElsewhere =
      co_await OnWorker([main] { return std::this_thread::get_id() != main; });
  // The second value shows that the task is back on the main thread after the wait, so it may use
  // the engine again.
  journal.push_back(fmt::format("{} {}", wasElsewhere, main == std::this_thread::get_id()));
  try {
    // An exception on the worker is carried over and thrown from the wait.
    co_await OnWorker([] { throw std::runtime_error("unreadable"); });
  } catch (const std::runtime_error& e) {
    journal.push_back(e.what());
  }
}

TEST_F(TaskTest, WorkerThreadsReturnTheirResult) {
  StartTask(owner, Compute());
  // The worker finishes at an unknown time and the task resumes only when frames run, so both are
  // repeated. The limit keeps a lost result from hanging the test.
  for (int i = 0; i < 5000 && journal.size() < 2; ++i) {
    test::WaitForOtherThreads(std::chrono::milliseconds(1));
    RunFrames(1);
  }
  EXPECT_EQ(Journal(), (Lines{"true true", "unreadable"}));
  StartTask(owner, Compute());  // the engine ends while it runs
}

TEST_F(TaskTest, LoadTicketsExpireWithOwnerOrNewerOnes) {
  const LoadTicket first(owner, owner.loads);
  EXPECT_TRUE(first);
  // Taking a new ticket on the same counter makes the older one false, so a slow earlier load can
  // tell that it is outdated.
  const LoadTicket second(owner, owner.loads);
  EXPECT_FALSE(first);
  EXPECT_TRUE(second);
  // Even the newest ticket turns false once its owner is gone.
  Destroy(&owner);
  EXPECT_FALSE(second);
}

}  // namespace
}  // namespace racer::engine
