#pragma once

#include "progression/tasks/task_group_view.h"

namespace racer::progression {

// All groups of a type, one below the other. Template: tasks/panel.
class TaskPanelView : public engine::Component {
 public:
  // `onCloseAction` runs when the player follows a task to its screen.
  void Setup(TaskType type, std::function<void()> onCloseAction);

 private:
  void ShowGroups(const std::vector<const TaskGroupData*>&);

  engine::Ref<engine::SceneObject> groupContent;
  engine::Ref<TaskGroupView> groupTemplate;
  TaskType taskType = TaskType::All;
  std::function<void()> onClose;
  std::optional<ui::InstantiatePool<TaskGroupView>> groupPool;

  BOOST_DESCRIBE_CLASS(TaskPanelView, (Component), (), (), (groupContent, groupTemplate))
};

}  // namespace racer::progression
