/*
 * Plays the queue of advanced tasks in a small bubble over the lobby. Refresh restarts a coroutine
 * that waits for a clear lobby, moves the manager's pending progress into unseen, and hands the
 * entries to ShowTask one by one. An entry leaves unseen only after its turn has ended with the
 * lobby still visible, so interruptions lose nothing.
 */
#include "progression/tasks/task_tips_bubble.h"

#include "core/dialog/dialog.h"
#include "core/kits/string_kit.h"
#include "core/services/context.h"
#include "engine/task/waits.h"
#include "progression/unlock/unlock_check.h"
#include "ui/home/home_ui.h"

namespace racer::progression {

using engine::Tween;

RACER_COMPONENT(TaskTipsBubble);

namespace {

bool IsLobbyVisible() {
  return ui::HomeUI::InsHome()->IsAt(net::ModuleType::Pvp) && !core::Dialog<>::IsAnyOpen();
}

}  // namespace

void TaskTipsBubble::Refresh() {
  if (!UnlockCheck::ModelUnlock(net::ModuleType::TaskEntry)) return;
  core::Context::Services<TaskManager>().CheckRedDot();  // newly unlocked groups may count now
  // Two running coroutines would fight over the same bubble and list. Since unseen is a member,
  // the new one continues with what the stopped one had left.
  engine::StopTask(showing);
  showing = engine::StartTask(*this, ShowTasks());
}

// Waits until nothing has covered the lobby for a moment, because messages may follow one another.
// If one opens later, shows the covered task again.
engine::Task<> TaskTipsBubble::ShowTasks() {
  constexpr float Moment = 0.5f, Pause = 1.5f;  // seconds before the first task, and per task
  auto& tasks = core::Context::Services<TaskManager>();
  do {
    bubble->SetAlpha(0);
    co_await engine::Until(&IsLobbyVisible);
    co_await engine::Seconds(Moment);
    // CleanProcessUpdate empties the manager's list, so the entries must be kept here until they
    // have been shown.
    std::ranges::copy(tasks.CleanProcessUpdate(), std::back_inserter(unseen));
    while (!unseen.empty() && IsLobbyVisible()) {
      // Copied, because erase_if moves the elements and a reference to the front would change
      // under it.
      const std::int32_t taskId = unseen.front().TaskId;
      // A task that is not shown costs no pause and is dropped at once.
      if (ShowTask(unseen.front())) co_await engine::Seconds(Pause);
      if (IsLobbyVisible()) std::erase_if(unseen, [=](auto& one) { return one.TaskId == taskId; });
    }
  } while (!unseen.empty());
  bubble->SetAlpha(0);
}

bool TaskTipsBubble::ShowTask(const TaskProgress& progress) {
  constexpr double Steps = 10;  // the bar moves in tenths
  const auto& tasks = core::Context::Services<TaskManager>();
  const TaskPtr task = tasks.FindTask(progress.GroupId, progress.TaskId);
  if (!task || task->Status == economy::RewardStatus::Claimed ||
      !tasks.CheckUnlock(progress.GroupId) || !tasks.CheckShowTip(progress.GroupId)) {
    return false;
  }
  bubble->SetAlpha(1);
  bubble->GetTransform().SetLocalScale(0.6f);
  Tween::Scale(*bubble, 1, 0.25f).SetEase(engine::Ease::OutBack);
  msg->SetText(TaskExt::GetTaskName(*task));
  // An earlier tween that is still running would write to the same text and slider.
  innerTween.Kill();
  innerTween = Tween::Run(
      *this, static_cast<double>(progress.CurProg) * Steps,
      static_cast<double>(task->CurProg) * Steps, 0.8f, [this, target = task->Prog](double value) {
        // With progress from 3 to 5 of 10, value runs from 30 to 50. At 34 the text reads 3, cut
        // down to a whole number, while the slider stands at 0.34.
        const auto done = static_cast<std::int64_t>(value / Steps);
        prog->SetText(core::StringKit::NumberFormat(done) + "/" +
                      core::StringKit::NumberFormat(target));
        slider->SetValue(static_cast<float>(value / Steps) / static_cast<float>(target));
      });
  return true;
}

}  // namespace racer::progression
