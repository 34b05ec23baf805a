#include "progression/tasks/task_tips_bubble.h"

#include "core/dialog/dialog.h"
#include "core/kits/string_kit.h"
#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/task/waits.h"
#include "progression/unlock/unlock_check.h"
#include "ui/home/home_ui.h"

namespace racer::progression {

using engine::Tween;

RACER_COMPONENT(TaskTipsBubble);

void TaskTipsBubble::Refresh() {
  if (!UnlockCheck::ModelUnlock(net::ModuleType::TaskEntry)) return;
  core::Context::Services<TaskManager>().CheckRedDot();  // newly unlocked groups may count now
  mainTween.Kill();
  engine::StopTask(waiting);
  waiting = engine::StartTask(*this, ShowTasks());
}

// Waits until the player sees the lobby. After races of events, for example, another screen opens
// first.
engine::Task<> TaskTipsBubble::ShowTasks() {
  constexpr float Moment = 0.5f, Pause = 1.5f;  // seconds before the first task, and per task
  co_await engine::Seconds(Moment);
  co_await engine::Until([] {
    return ui::HomeUI::InsHome()->IsAt(net::ModuleType::Pvp) && !core::Dialog<>::IsAnyOpen();
  });
  auto& tasks = core::Context::Services<TaskManager>();
  mainTween = engine::Sequence(*this).OnKill([this] { bubble->SetAlpha(0); });
  for (const TaskProgress& progress : tasks.CleanProcessUpdate()) {
    const auto* const group = engine::FindValue(tasks.GroupDict, progress.GroupId);
    if (!group || !tasks.CheckUnlock(progress.GroupId) || !tasks.CheckShowTip(progress.GroupId)) {
      continue;
    }
    const auto* const task = engine::FindValue(group->TaskDict, progress.TaskId);
    if (!task) continue;
    mainTween.AppendCallback(
        [this, shown = *task, before = progress.CurProg] { ShowTask(*shown, before); });
    mainTween.AppendInterval(Pause);
  }
}

void TaskTipsBubble::ShowTask(const TaskData& task, std::int64_t before) {
  constexpr double Steps = 10;  // the bar moves in tenths
  bubble->SetAlpha(1);
  bubble->GetTransform().SetLocalScale(0.6f);
  Tween::Scale(*bubble, 1, 0.25f).SetEase(engine::Ease::OutBack);
  msg->SetText(TaskExt::GetTaskName(task));
  innerTween.Kill();
  innerTween = Tween::Run(
      *this, static_cast<double>(before) * Steps, static_cast<double>(task.CurProg) * Steps, 0.8f,
      [this, target = task.Prog](double value) {
        const auto done = static_cast<std::int64_t>(value / Steps);
        prog->SetText(core::StringKit::NumberFormat(done) + "/" +
                      core::StringKit::NumberFormat(target));
        slider->SetValue(static_cast<float>(value / Steps) / static_cast<float>(target));
      });
}

}  // namespace racer::progression
