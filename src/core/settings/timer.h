#pragma once

#include <functional>

#include "engine/task/task.h"

namespace racer::core {

// Runs an action once after a delay, unless the component's object is destroyed or deactivated
// first. engine::StopTask cancels it.
class Timer {
 public:
  using Action = std::function<void()>;

  static engine::TaskId Schedule(float delay, Action task, engine::Component& behaviour);
  // Counts the delay in real time, regardless of the game's time scale.
  static engine::TaskId ScheduleRealtime(float delay, Action task, engine::Component& behaviour);
  // If count is 0 or less, the action runs within this call.
  static engine::TaskId ScheduleFrames(int count, Action task, engine::Component& behaviour);
  // Runs after this frame has been rendered.
  static engine::TaskId ScheduleEndOfFrame(Action task, engine::Component& behaviour);
};

}  // namespace racer::core
