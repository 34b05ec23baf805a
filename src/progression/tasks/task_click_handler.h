#pragma once

#include <functional>

#include "progression/tasks/task_data.h"

namespace racer::progression {

// The buttons of a task that stands alone, outside the lists of tasks.
struct TaskClickHandler {
  // Claims what is due. Another task comes in its place only when the player confirms it. For a
  // jump the action runs, if the task leads anywhere.
  static void OnItemClick(const TaskPtr& taskData, TaskClickType clickType,
                          const std::function<void()>& onCloseAction = {});
};

}  // namespace racer::progression
