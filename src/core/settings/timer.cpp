/*
 * Each Schedule function wraps an action in a coroutine that waits and then calls it, and starts
 * that coroutine on the given component. The coroutines take the action by value because they
 * resume after the caller has returned, when a reference could dangle. The action must not be
 * empty, since calling an empty std::function throws.
 */
#include "core/settings/timer.h"

#include "engine/scene/scene_object.h"
#include "engine/task/waits.h"

namespace racer::core {
namespace {

engine::Task<> AfterSeconds(float delay, Timer::Action task) {
  co_await engine::Seconds(delay);
  task();
}

engine::Task<> AfterRealSeconds(float delay, Timer::Action task) {
  co_await engine::RealSeconds(delay);
  task();
}

engine::Task<> AfterFrames(int count, Timer::Action task) {
  // Waits one frame per pass. With a count of 0 or less nothing is awaited, which is why the
  // action then runs before ScheduleFrames() returns.
  for (int i = 0; i < count; ++i) co_await engine::NextFrame();
  task();
}

engine::Task<> AfterFrame(Timer::Action task) {
  co_await engine::EndOfFrame();
  task();
}

}  // namespace

engine::TaskId Timer::Schedule(float delay, Action task, engine::Component& behaviour) {
  return engine::StartTask(behaviour, AfterSeconds(delay, std::move(task)));
}
engine::TaskId Timer::ScheduleRealtime(float delay, Action task, engine::Component& behaviour) {
  return engine::StartTask(behaviour, AfterRealSeconds(delay, std::move(task)));
}
engine::TaskId Timer::ScheduleFrames(int count, Action task, engine::Component& behaviour) {
  return engine::StartTask(behaviour, AfterFrames(count, std::move(task)));
}
engine::TaskId Timer::ScheduleEndOfFrame(Action task, engine::Component& behaviour) {
  return engine::StartTask(behaviour, AfterFrame(std::move(task)));
}

}  // namespace racer::core
