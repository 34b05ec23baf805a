/*
 * Shows the task panel and reacts to what the player earns in it. Show registers for resource and
 * task changes before it sets up the panel. Resource changes add to a running total, task changes
 * can set off the coach, and OnClosed plays the total as one animation.
 */
#include "progression/tasks/task_tab_list_dialog.h"

#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/res_anim_handler.h"
#include "engine/animation/animator.h"
#include "net/analytics/page_open_report.h"
#include "progression/tasks/task_group_view.h"
#include "ui/items/reward_data_ext.h"

namespace racer::progression {

RACER_COMPONENT(TaskTabListDialog);

void TaskTabListDialog::Show() {
  Dialog::Show();
  net::PageOpenReport::Report(net::PageOpenEvent::Task);
  core::Bus().Subscribe<economy::EventResChange>(
      engine::Bind<&TaskTabListDialog::OnResChange>(this));
  core::Context::Services<TaskManager>().Listener.OnTaskChanged +=
      engine::Bind<&TaskTabListDialog::OnTaskChanged>(this);
  panel->OnClose = [this] { Close(); };
  panel->SetUp();
}

void TaskTabListDialog::OnResChange(const economy::EventResChange& change) {
  // Gains of 20 and 30 end as a single animation of 50. Other resource types are ignored here.
  if (change.ResType == core::ResType::BpExp) bpChangeValue += change.ChangeValue;
}

// The coach cheers when a task is claimed.
void TaskTabListDialog::OnTaskChanged(const std::vector<TaskChange>& changes) {
  // One claimed task is enough, and several in the same push still set the trigger once.
  const bool isClaim = std::ranges::any_of(changes, [](const TaskChange& change) {
    return change.Task->Status == economy::RewardStatus::Claimed;
  });
  const engine::Ref animator = coach->GetComponentInChildren<engine::Animator>();
  if (isClaim) animator->SetTrigger("Victory");
}

// Pass points are shown only now, because they fly to the pass in the lobby.
void TaskTabListDialog::OnClosed() {
  // Without a net gain there is nothing to animate.
  if (bpChangeValue <= 0) return;
  economy::ResAnimHandler::ShowAnim(ui::RewardDataExt::Create(core::ResType::BpExp, bpChangeValue),
                                    pb::ResourceAnimationNone);
}

}  // namespace racer::progression
