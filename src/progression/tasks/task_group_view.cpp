/*
 * Shows one task group at a time and keeps it in step with TaskManager. Events of the manager and
 * the end of animations lead to UpdateView or UpdateTasks, which read the manager's current state
 * anew instead of patching the rows. Taps on claim or refresh only send orders, and the list
 * changes once an event reports the result. While runningAnis is above 0, changes to the list
 * wait, and the last animation to end makes one full update that catches up with them.
 */
#include "progression/tasks/task_group_view.h"

#include "core/kits/time_kit.h"
#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "progression/guide/guide_manager.h"
#include "ui/toolkit/count_down_center.h"

namespace racer::progression {

using core::Context;
using economy::RewardStatus;
using engine::Bind;
using ui::CountDownCenter;

RACER_COMPONENT(TaskTabItem);
RACER_COMPONENT(TaskGroupView);

namespace {

TaskManager& GetManager() { return Context::Services<TaskManager>(); }

// A locked group is not due, even if it holds a claimable task.
bool IsDue(std::int32_t groupId) {
  return TaskManager::CheckUnlock(groupId) && GetManager().IsClaimable(groupId);
}

// Compares IDs and not pointers, because a change replaces the record of a task with a new one.
bool Contains(const std::vector<TaskPtr>& tasks, const TaskPtr& task) {
  return std::ranges::any_of(tasks,
                             [&](const TaskPtr& other) { return other->TaskId == task->TaskId; });
}

}  // namespace

void TaskTabItem::Setup(bool isSelected) {
  selectedGroup->SetActive(isSelected);
  unSelectedGroup->SetActive(!isSelected);
  redDot->SetActive(IsDue(groupId));
}

void TaskGroupView::OnCreated() {
  auto& listener = GetManager().Listener;
  listener.OnTaskChanged += Bind<&TaskGroupView::OnTaskChanged>(this);
  listener.OnGroupChanged += Bind<&TaskGroupView::OnGroupChanged>(this);
  // A new refresh count decides whether the rows offer a refresh, so it takes the same path as a
  // changed group.
  listener.OnGroupRefresh += Bind<&TaskGroupView::OnGroupChanged>(this);
  listener.OnGroupChangedAll += Bind<&TaskGroupView::OnAllChanged>(this);
}

void TaskGroupView::SetUp() {
  const auto due =
      std::ranges::find_if(tabItems, [](const auto& tab) { return IsDue(tab->GetGroupId()); });
  // Falls back to the first tab if nothing is due. There must be at least one tab, because
  // TabClick looks it up with at().
  TabClick(due == tabItems.end() ? 0 : static_cast<int>(due - tabItems.begin()));
  if (auto* const guide = Context::FindService<GuideManager>()) {
    guide->Trigger(net::GuidePipelineType::TaskClaim, 2);
  }
}

void TaskGroupView::SetGroup(std::int32_t id) {
  // The group can't change during animations, because their callbacks still count down for its
  // rows.
  if (id == groupId || runningAnis > 0) return;
  groupId = id;
  // The last rows belong to another group, so AddClaimed must not search for them in this one.
  // Setting isFresh keeps ShowTasks from animating every row as a new task.
  shownTasks.clear();
  isFresh = true;
  UpdateView();
  taskContent->GetRect()->SetAnchoredY(0);
}

void TaskGroupView::UpdateView() {
  // Comes first, because UpdateTasks shows `time` only if countDownKey is set.
  JoinCountDown();
  UpdateTabs();
  UpdateTasks();
}

void TaskGroupView::UpdateTabs() {
  for (const auto& tab : tabItems) tab->Setup(tab->GetGroupId() == groupId);
}

void TaskGroupView::UpdateTasks() {
  const bool isOpen = TaskManager::CheckUnlock(groupId);
  std::vector<TaskPtr> tasks;
  if (isOpen) tasks = GetManager().GetTaskList(groupId);
  // Filters a copy, since GetTaskList returns the manager's own list. AddClaimed puts back the
  // claimed tasks that were still on display, so that they can be animated out.
  std::erase_if(tasks, [](const TaskPtr& task) { return task->Status == RewardStatus::Claimed; });
  lockMsg->GetObject().SetActive(!isOpen);
  if (!isOpen) lockMsg->SetText(TaskManager::GetUnlockMsg(groupId));
  claimAllBtn->SetActive(isOpen && GetManager().IsClaimable(groupId));
  time->SetActive(isOpen && !countDownKey.empty());
  // Must run before the lines below. It raises runningAnis, which holds back the empty view until
  // the last row has left, and it compares the tasks with the old shownTasks.
  ShowTasks(AddClaimed(tasks));
  emptyView->SetActive(isOpen && runningAnis == 0 && GetManager().IsClear(groupId));
  taskList->SetActive(isOpen && !emptyView->IsActive());
  // Saved without the claimed tasks, so the next update doesn't animate them out again.
  shownTasks = std::move(tasks);
  isFresh = false;
}

std::vector<TaskPtr> TaskGroupView::AddClaimed(std::vector<TaskPtr> tasks) const {
  const auto& all = GetManager().GetTaskList(groupId);
  // Goes through the old positions in ascending order, so that earlier insertions have already
  // moved the later rows. If 5, 6 and 7 were shown and 5 and 6 are now claimed, the list grows
  // from 7 to 5, 7 and then to 5, 6, 7. The index is capped at the end of the list, in case it has
  // become shorter. A task that is gone from the group is not found and gets no animation.
  for (std::size_t i = 0; i < shownTasks.size(); ++i) {
    const auto now = std::ranges::find_if(all, [&](const TaskPtr& task) {
      return task->TaskId == shownTasks[i]->TaskId && task->Status == RewardStatus::Claimed;
    });
    if (now != all.end()) tasks.insert(tasks.begin() + std::min(i, tasks.size()), *now);
  }
  return tasks;
}

void TaskGroupView::ShowTasks(const std::vector<TaskPtr>& tasks) {
  constexpr float Step = 0.12f;  // seconds between claimed tasks
  if (!taskPool) taskPool.emplace(viewTemplate);
  const auto* const group = engine::FindValue(GetManager().GroupDict, groupId);
  const bool canRefresh = group && group->LeftRefreshCount > 0;
  const auto views = taskPool->InstantiateAll(static_cast<int>(tasks.size()), *taskContent);
  float claimDelay = 0;
  for (std::size_t i = 0; i < views.size(); ++i) {
    views[i]->onClick = [this](const TaskPtr& task, auto type) { OnItemClick(task, type); };
    views[i]->Setup(tasks[i], canRefresh);
    const bool isClaimed = tasks[i]->Status == RewardStatus::Claimed;
    const bool isNew = !isFresh && !isClaimed && !Contains(shownTasks, tasks[i]);
    if (!isClaimed && !isNew) continue;
    // Each count is taken back by one OnAniEnd, so every animation started here needs that
    // callback.
    ++runningAnis;
    if (isClaimed) {
      views[i]->PlayClaim(claimDelay, [this] { OnAniEnd(); });
      // Claimed rows leave one after the other: three of them start at 0, 0.12 and 0.24 seconds.
      claimDelay += Step;
    } else {
      // Starts after 0.3 seconds, when the first claimed row, which begins to collapse at 0.2, is
      // already making room.
      views[i]->PlayAppear(0.3f, [this] { OnAniEnd(); });
    }
  }
  btnMask->SetActive(runningAnis > 0);
}

// Updates everything, because the group may have restarted in the meantime.
void TaskGroupView::OnAniEnd() {
  if (--runningAnis == 0) UpdateView();
}

void TaskGroupView::OnItemClick(const TaskPtr& task, TaskItemView::ClickType type) {
  if (runningAnis > 0) return;
  switch (type) {
    case TaskItemView::ClickType::Seek:
      return GetManager().OnClaimTask(*task);
    case TaskItemView::ClickType::Refresh:
      return GetManager().OnRefreshTask(*task);
    case TaskItemView::ClickType::Jump:
      break;
  }
  const auto* const redirects = Context::FindService<ui::RedirectManager>();
  // A locked target leaves the view open.
  if (redirects && !redirects->CheckUnlocked(task->JumpType)) return;
  const std::function<void()> close = OnClose;  // the redirect may destroy this view
  if (redirects) redirects->DoRedirect(task->JumpType);
  if (close) close();
}

void TaskGroupView::OnClaimAllClick() {
  if (runningAnis == 0) GetManager().OnClaimAllTasks(groupId);
}

void TaskGroupView::OnTaskChanged(const std::vector<TaskChange>& changes) {
  // Runs even during animations, because the change may concern the red dot of any tab.
  UpdateTabs();
  const bool isShown = std::ranges::any_of(
      changes, [&](const TaskChange& change) { return change.Task->GroupId == groupId; });
  // A task change doesn't touch the group's end time, so the countdown can go on and UpdateTasks
  // is enough.
  if (isShown && runningAnis == 0) UpdateTasks();
}

void TaskGroupView::OnGroupChanged(const TaskGroupData& group) {
  UpdateTabs();
  if (group.Id == groupId && runningAnis == 0) UpdateView();
}

void TaskGroupView::OnAllChanged(const std::vector<const TaskGroupData*>&) {
  if (runningAnis == 0) UpdateView();
}

// Shows no countdown to an end that the clock, which has 32 bits, never reaches.
void TaskGroupView::JoinCountDown() {
  constexpr std::int64_t LastSecond = std::numeric_limits<std::int32_t>::max();
  // Also clears countDownKey, so that `time` stays hidden if the group turns out to have no
  // countdown.
  LeaveCountDown();
  const auto* const group = engine::FindValue(GetManager().GroupDict, groupId);
  if (!group || group->EndTime < 1 || group->EndTime > LastSecond) return;
  countDownKey = std::to_string(group->EndTime);
  CountDownCenter::DefaultCenter().JoinCountDown(
      static_cast<std::int32_t>(group->EndTime - core::TimeKit::GetServerTime()), countDownKey,
      Bind<&TaskGroupView::ShowTimeLeft>(this));
}

void TaskGroupView::LeaveCountDown() {
  if (countDownKey.empty()) return;
  // Empties the key while handing over the old one, so a second call does nothing.
  CountDownCenter::DefaultCenter().ExitCountDown(std::exchange(countDownKey, {}),
                                                 Bind<&TaskGroupView::ShowTimeLeft>(this));
}

void TaskGroupView::ShowTimeLeft(std::int32_t seconds) {
  timeText->SetText(engine::Localise("label_refresh_in", core::TimeKit::TimeLeftFormat(seconds)));
}

}  // namespace racer::progression
