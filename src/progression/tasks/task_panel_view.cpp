/*
 * Keeps one view per active group of a chosen type, drawn from a pool, and lays them out again
 * whenever the manager reports that the groups changed.
 */
#include "progression/tasks/task_panel_view.h"

#include "core/services/context.h"

namespace racer::progression {

RACER_COMPONENT(TaskPanelView);

void TaskPanelView::Setup(TaskType type, std::function<void()> onCloseAction) {
  taskType = type;
  onClose = std::move(onCloseAction);
  auto& tasks = core::Context::Services<TaskManager>();
  // Setup can run again with another type. The pool doubles as a first-run flag, so the listener
  // is added once.
  if (!groupPool) {
    groupPool.emplace(groupTemplate);
    tasks.Listener.OnGroupChangedAll += engine::Bind<&TaskPanelView::ShowGroups>(this);
  }
  // ShowGroups ignores its argument and asks the manager itself, so an empty list will do.
  ShowGroups({});
}

// Shows a view for each group. When tasks change, each view updates itself.
void TaskPanelView::ShowGroups(const std::vector<const TaskGroupData*>&) {
  const auto groups = core::Context::Services<TaskManager>().GetTaskGroups(taskType);
  const auto views = groupPool->InstantiateAll(static_cast<int>(groups.size()), *groupContent);
  for (std::size_t i = 0; i < views.size(); ++i) {
    views[i]->OnClose = onClose;
    views[i]->SetGroup(groups[i]->Id);
  }
}

}  // namespace racer::progression
