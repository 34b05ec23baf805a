/*
 * Turns a tap on a task's button into an order to TaskManager or a call of the caller's callback.
 */
#include "progression/tasks/task_click_handler.h"

#include "core/dialog/ask_to_confirm.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "progression/tasks/task_manager.h"

namespace racer::progression {

void TaskClickHandler::OnItemClick(const TaskPtr& taskData, TaskClickType clickType,
                                   const std::function<void()>& onCloseAction) {
  switch (clickType) {
    case TaskClickType::Seek:
      if (taskData->Status == economy::RewardStatus::CanClaim) {
        core::Context::Services<TaskManager>().OnClaimTask(*taskData);
      }
      return;
    case TaskClickType::Jump:
      // The callback is empty by default, and calling an empty std::function throws.
      if (onCloseAction && taskData->JumpType != ui::RedirectType::None) onCloseAction();
      return;
    case TaskClickType::Refresh:
      // Captures the shared pointer by value, so the record lives on while the player decides.
      return core::AskToConfirm(engine::Localise("label_info"), "", [taskData] {
        core::Context::Services<TaskManager>().OnRefreshTask(*taskData);
      });
  }
}

}  // namespace racer::progression
