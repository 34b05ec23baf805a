#pragma once

#include <functional>

#include "progression/tasks/task_data.h"

namespace racer::progression {

// Handles the buttons of a task that is shown outside the task lists.
struct TaskClickHandler {
  // Seek claims the reward if it is due. Refresh replaces the task once the player has confirmed.
  // Jump only runs `onCloseAction`, and only if the task has a target screen.
  static void OnItemClick(const TaskPtr& taskData, TaskClickType clickType,
                          const std::function<void()>& onCloseAction = {});
};

}  // namespace racer::progression
