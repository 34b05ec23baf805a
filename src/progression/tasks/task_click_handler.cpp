#include "progression/tasks/task_click_handler.h"

#include "core/dialog/common_msg_dialog.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "progression/tasks/task_manager.h"

namespace racer::progression {
namespace {

void AskForAnother(const TaskPtr& task) {
  core::CommonMsgDialogCtx question;
  question.Title = engine::Localise("label_info");
  question.BtnTxtPositive = engine::Localise("label_confirm");
  question.BtnTxtNegative = engine::Localise("label_cancel");
  question.PositiveAction = [task] { core::Context::Services<TaskManager>().OnRefreshTask(*task); };
  core::Open<core::CommonMsgDialog>(std::move(question));
}

}  // namespace

void TaskClickHandler::OnItemClick(const TaskPtr& taskData, TaskClickType clickType,
                                   const std::function<void()>& onCloseAction) {
  switch (clickType) {
    case TaskClickType::Seek:
      if (taskData->Status == economy::RewardStatus::CanClaim) {
        core::Context::Services<TaskManager>().OnClaimTask(*taskData);
      }
      return;
    case TaskClickType::Jump:
      if (onCloseAction && taskData->JumpType != ui::RedirectType::None) onCloseAction();
      return;
    case TaskClickType::Refresh:
      return AskForAnother(taskData);
  }
}

}  // namespace racer::progression
