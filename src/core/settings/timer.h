#pragma once

#include <functional>

#include "engine/task/task.h"

namespace racer::core {

// Runs an action once, later. It never runs when the component's object is destroyed or deactivated
// before; the handle stops it with engine::StopTask.
class Timer {
 public:
  using Action = std::function<void()>;

  static engine::TaskId Schedule(float delay, Action task, engine::Component& behaviour);
  // Whatever the game's time scale.
  static engine::TaskId ScheduleRealtime(float delay, Action task, engine::Component& behaviour);
  // With a count of 0 or less inside this call.
  static engine::TaskId ScheduleFrames(int count, Action task, engine::Component& behaviour);
  // After the picture of this frame.
  static engine::TaskId ScheduleEndOfFrame(Action task, engine::Component& behaviour);
};

}  // namespace racer::core
