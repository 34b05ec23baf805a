/*
 * Holds the player's task groups as the server last reported them and sends the player's orders.
 * TaskMsgHandler routes the server's messages to the sync methods, which put new records into
 * GroupDict, rebuild the sorted lists and then tell the views through Listener and the event bus.
 * Claiming and refreshing don't touch GroupDict: they hand `orders` a request and a check that
 * recognises the result in the data once a later message has brought it. Most queries read
 * SortTaskList, so it has to be rebuilt after a change to TaskDict.
 */
#include "progression/tasks/task_manager.h"

#include "core/events/event_bus.h"
#include "core/kits/time_kit.h"
#include "core/services/player_services.h"
#include "economy/resources/res_anim_handler.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "progression/unlock/unlock_check.h"
#include "ui/items/reward_data_ext.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::progression {

using economy::RewardStatus;
using engine::Bind;
using net::WsClientEvents;

RACER_PLAYER_SERVICE(TaskManager);

namespace {

TaskPtr ConvertTaskData(const pb::TaskItem& item) {
  auto task = std::make_shared<TaskData>();
  task->TaskId = item.taskid();
  task->GroupId = item.taskgroupid();
  task->CurProg = item.curprog();
  // With a target of 0, GetShareDone would divide by zero. For 0 of 0 that gives NaN, with which
  // the comparison in Sort no longer defines a valid order.
  task->Prog = item.prog() == 0 ? 1 : item.prog();
  task->JumpType = static_cast<ui::RedirectType>(std::max(item.jumptype(), 0));
  task->Status = static_cast<RewardStatus>(item.status());
  task->Rewards = ui::RewardDataExt::ToRewardData(item.rewards());
  return task;
}

// Converts before dividing, because 3 of 4 would be 0 in integers instead of 0.75. Progress beyond
// the target gives more than 1.
double GetShareDone(const TaskData& task) {
  return static_cast<double>(task.CurProg) / static_cast<double>(task.Prog);
}

net::ModuleType GetModule(std::int32_t groupId) {
  switch (groupId) {
    case TaskGroupData::Daily:
      return net::ModuleType::DailyTask;
    case TaskGroupData::Season:
      return net::ModuleType::SeasonTask;
    // None means that the group has no lock, which CheckUnlock relies on.
    default:
      return net::ModuleType::None;
  }
}

}  // namespace

void TaskGroupData::Sort() {
  // Rebuilds the list from scratch. It holds its own pointers to the records, so without a new
  // call it would go on showing those that TaskDict has replaced.
  SortTaskList.clear();
  for (const auto& [id, task] : TaskDict) SortTaskList.push_back(task);
  std::ranges::sort(SortTaskList, [](const TaskPtr& a, const TaskPtr& b) {
    const double shareOfA = GetShareDone(*a), shareOfB = GetShareDone(*b);
    // A task at 3 of 4 comes before one at 5 of 10. Equal shares are ordered by ID, because the
    // sort isn't stable and the rows could otherwise swap places between updates.
    return shareOfA != shareOfB ? shareOfA > shareOfB : a->TaskId < b->TaskId;
  });
}

std::string TaskExt::GetTaskContext(const TaskData& task) {
  return engine::Localise(fmt::format("task_context_{}", task.TaskId), task.Prog);
}

std::string TaskExt::GetTaskName(const TaskData& task) {
  return engine::Localise(fmt::format("label_quest_{}", task.TaskId));
}

std::vector<std::string> TaskExt::GetTaskGroupStrings(std::int32_t groupId) {
  std::vector<std::string> strings;
  const auto& tasks = core::Context::Services<TaskManager>();
  for (const TaskPtr& task : tasks.GetTaskListUndone(groupId)) {
    strings.push_back(GetTaskContext(*task));
  }
  return strings;
}

void TaskManager::Init() {
  ManagerOf::Init();
  if (auto* const sources = core::Context::FindService<economy::SourceManager>()) {
    sources->Tasks = this;
  }
}

void TaskMsgHandler::AddListener() {
  routes.On(WsClientEvents::TaskSync, Bind<&TaskManager::SyncTasksAll>(&Mgr));
  routes.On(WsClientEvents::TaskChange, Bind<&TaskManager::SyncTaskChanged>(&Mgr));
  routes.On(WsClientEvents::TaskRefresh, Bind<&TaskManager::OnSyncRefresh>(&Mgr));
  routes.On(WsClientEvents::TaskGroupRefresh, Bind<&TaskManager::OnSyncGroup>(&Mgr));
  routes.OnGrant(net::ItemChangeType::TaskClaim, Bind<&TaskManager::OnTaskClaimSuccess>(&Mgr));
}

void TaskManager::SyncTasksAll(const pb::TaskSync& message) {
  std::int32_t orderIndex = 0;
  for (const pb::TaskGroupSync& group : message.items()) {
    // The position in the message becomes the order of the groups in GetTaskGroups.
    CreateTaskGroup(group, orderIndex++);
    core::Bus().Publish(TaskGroupUpdate{group.taskgroupid()});
  }
  CheckRedDot();
  Listener.OnGroupChangedAll.Raise(GetTaskGroups(TaskType::All));
}

const TaskGroupData& TaskManager::CreateTaskGroup(const pb::TaskGroupSync& message,
                                                  std::int32_t orderIndex) {
  TaskGroupData group;
  group.Id = message.taskgroupid();
  group.TaskType = static_cast<TaskType>(message.showpos());
  group.RefreshCount = message.refreshcnt();
  group.LeftRefreshCount = message.leftrefreshcnt();
  group.StartTime = message.starttime();
  group.EndTime = message.endtime();
  group.OrderIndex = orderIndex;
  const auto* const old = engine::FindValue(GroupDict, group.Id);
  for (const pb::TaskItem& item : message.details()) {
    const TaskPtr task = ConvertTaskData(item);
    // Has to happen before the new group replaces the old one below, because the earlier progress
    // is read from there.
    if (old) CheckProcessUpdate(*old, *task);
    group.TaskDict[task->TaskId] = task;
  }
  group.Sort();
  // Replaces the whole group, so tasks that the message doesn't list are dropped from it.
  return GroupDict[group.Id] = std::move(group);
}

void TaskManager::OnSyncGroup(const pb::TaskGroupSync& message) {
  const auto* const old = engine::FindValue(GroupDict, message.taskgroupid());
  // This message carries no position, so a known group keeps its own and a new one gets 0. The
  // index is passed by value, since the call overwrites the group that `old` points to.
  const TaskGroupData& group = CreateTaskGroup(message, old ? old->OrderIndex : 0);
  CheckRedDot();
  Listener.OnGroupChanged.Raise(group);
  core::Bus().Publish(TaskGroupUpdate{group.Id});
}

void TaskManager::OnSyncRefresh(const pb::TaskRefreshResp& message, std::int32_t) {
  const auto group = GroupDict.find(message.taskgroupid());
  // Updates for unknown groups are ignored. For a known one, only the number of refreshes left
  // changes here, not the tasks.
  if (group == GroupDict.end()) return;
  group->second.LeftRefreshCount = message.leftrefreshcnt();
  Listener.OnGroupRefresh.Raise(group->second);
  core::Bus().Publish(TaskGroupUpdate{group->first});
}

void TaskManager::SyncTaskChanged(const pb::TaskChangeSync& message) {
  std::vector<TaskChange> changes;
  engine::OrderedSet<std::int32_t> groups;
  for (const pb::TaskChangeDetail& detail : message.details()) {
    // Collected in a set, so that a group with several changes is published once, after all of
    // them are in place. This includes groups whose changes HandleChange turns down.
    groups.insert(detail.details().taskgroupid());
    if (auto change = HandleChange(detail)) changes.push_back(std::move(*change));
  }
  // Must come before CheckRedDot and the events, because IsClaimable and GetTaskList read the
  // sorted list and not TaskDict.
  for (auto& [id, group] : GroupDict) group.Sort();
  CheckRedDot();
  if (!changes.empty()) Listener.OnTaskChanged.Raise(changes);
  for (const std::int32_t id : groups) core::Bus().Publish(TaskGroupUpdate{id});
}

std::optional<TaskChange> TaskManager::HandleChange(const pb::TaskChangeDetail& change) {
  auto* const group = engine::FindValue(GroupDict, change.details().taskgroupid());
  if (!group) return {};
  auto& tasks = group->TaskDict;
  const TaskPtr before = engine::GetValue(tasks, change.details().taskid());
  // An unknown task can be neither deleted nor updated. Past this line, `before` is set for both,
  // so a deletion can safely report the last known record.
  if (!before && (change.optype() == pb::Delete || change.optype() == pb::Update)) return {};
  TaskPtr task = before;
  if (change.optype() != pb::Delete) {
    task = ConvertTaskData(change.details());
    // Needs the old record, so it comes before the erase.
    CheckProcessUpdate(*group, *task);
  }
  // TaskDict keeps the order of arrival, so erasing first moves an updated task behind the others.
  tasks.erase(task->TaskId);
  if (change.optype() != pb::Delete) tasks[task->TaskId] = task;
  return TaskChange{change.optype(), std::move(task)};
}

// Remembers for each task the progress it had before its first recorded change. If a task goes
// from 2 to 5 and then to 7, the entry is made with 2 and keeps it, so the whole step from 2 to 7
// can still be seen.
void TaskManager::CheckProcessUpdate(const TaskGroupData& group, const TaskData& newData) {
  const auto known = std::ranges::find_if(UpdateProgressTask, [&](const TaskProgress& progress) {
    return progress.GroupId == newData.GroupId && progress.TaskId == newData.TaskId;
  });
  // A task that starts over or has been claimed has no progress left to show, so its entry goes.
  if (newData.CurProg == 0 || newData.Status == RewardStatus::Claimed) {
    if (known != UpdateProgressTask.end()) UpdateProgressTask.erase(known);
    return;
  }
  const auto old = group.TaskDict.find(newData.TaskId);
  // An existing entry keeps its older starting point. A task that is new to the group has nothing
  // to compare with.
  if (known != UpdateProgressTask.end() || old == group.TaskDict.end()) return;
  if (old->second->CurProg == newData.CurProg) return;
  UpdateProgressTask.push_back({newData.GroupId, newData.TaskId, old->second->CurProg});
}

void TaskManager::OnClaimTask(const TaskData& task) {
  pb::TaskClaimReq request;
  request.set_taskgroupid(task.GroupId);
  request.set_taskid(task.TaskId);
  // The check copies the record, because it needs the target and progress from the moment of the
  // claim after the group has moved on.
  orders.Give(WsClientEvents::TaskClaim, request, [this, task] { return IsClaimed(task); });
}

void TaskManager::OnClaimAllTasks(std::int32_t groupId) {
  pb::TaskMultiClaimReq request;
  request.set_taskgroupid(groupId);
  std::vector<TaskPtr> claimed;
  for (const TaskPtr& task : GetTaskList(groupId)) {
    // If no task is claimable, the list stays empty and the check below holds from the start.
    if (task->Status == RewardStatus::CanClaim) claimed.push_back(task);
  }
  // Checks only these tasks, because their successors may already be claimable.
  orders.Give(WsClientEvents::TaskClaimAll, request, [this, claimed] {
    return std::ranges::all_of(claimed, [&](const TaskPtr& task) { return IsClaimed(*task); });
  });
}

// Whether the task has been claimed since `claimed` was read. A claimed task may continue under the
// same ID, and may already be claimable again. Its target or progress has then changed.
bool TaskManager::IsClaimed(const TaskData& claimed) const {
  const TaskPtr now = FindTask(claimed.GroupId, claimed.TaskId);
  // Say the task was claimed at 25 of 10. If it is now claimable at 15 of 20, the target differs,
  // and at 15 of 10 the progress has dropped, so both count as claimed. At 27 of 10 it has merely
  // advanced, and the claim is still open.
  return !now || now->Status != RewardStatus::CanClaim || now->Prog != claimed.Prog ||
         now->CurProg < claimed.CurProg;
}

void TaskManager::OnRefreshTask(const TaskData& task) {
  pb::TaskRefreshReq request;
  request.set_taskgroupid(task.GroupId);
  request.set_taskid(task.TaskId);
  // Done once the old ID has left the group, so the check expects the replacement to have a
  // different one.
  orders.Give(WsClientEvents::TaskRefresh, request,
              [this, group = task.GroupId, id = task.TaskId] { return !FindTask(group, id); });
}

// Leaves out pass points, because they are shown when TaskTabListDialog closes.
void TaskManager::OnTaskClaimSuccess(const pb::ItemChangeResp& message) {
  auto rewards = ui::RewardDataExt::ToRewardData(message.changes());
  std::erase_if(rewards, [](const core::RewardData& reward) {
    return reward.GetResType() == core::ResType::BpExp;
  });
  economy::ResAnimHandler::ShowAnim(rewards, message.resourceanimationtype());
}

std::vector<const TaskGroupData*> TaskManager::GetTaskGroups(TaskType taskType) const {
  const std::int64_t now = core::TimeKit::GetServerTime();
  std::vector<const TaskGroupData*> groups;
  for (const auto& [id, group] : GroupDict) {
    // The start is included and the end is not: a group from 100 to 200 is open at 100 and at 199,
    // but not at 200.
    const bool isOpen = group.StartTime <= now && (group.EndTime <= 0 || now < group.EndTime);
    const bool isOfType = taskType == TaskType::All || group.TaskType == taskType;
    if (isOpen && isOfType) groups.push_back(&group);
  }
  // Stable, so groups with the same index, such as new ones that OnSyncGroup has put at 0, keep
  // their order in GroupDict.
  std::ranges::stable_sort(
      groups, [](const auto* a, const auto* b) { return a->OrderIndex < b->OrderIndex; });
  return groups;
}

const std::vector<TaskPtr>& TaskManager::GetTaskList(std::int32_t groupId) const {
  // Lets the method return a reference for an unknown group too. Otherwise the reference leads to
  // the live list, which Sort rewrites, so callers that need the old state must copy it.
  static const std::vector<TaskPtr> none;
  const auto* const group = engine::FindValue(GroupDict, groupId);
  return group ? group->SortTaskList : none;
}

std::vector<TaskPtr> TaskManager::GetTaskListUndone(std::int32_t groupId) const {
  std::vector<TaskPtr> undone;
  const auto* const group = engine::FindValue(GroupDict, groupId);
  if (!group) return undone;
  // Goes through TaskDict, so the tasks come in order of arrival and not by progress. Tasks that
  // are done but not yet claimed are left out.
  for (const auto& [id, task] : group->TaskDict) {
    if (task->Status == RewardStatus::Locked) undone.push_back(task);
  }
  return undone;
}

TaskPtr TaskManager::FindTask(std::int32_t groupId, std::int32_t taskId) const {
  const auto* const group = engine::FindValue(GroupDict, groupId);
  if (!group) return {};
  return engine::GetValue(group->TaskDict, taskId);
}

std::optional<RewardStatus> TaskManager::FindStatus(std::int32_t groupId,
                                                    std::int32_t taskId) const {
  const TaskPtr task = FindTask(groupId, taskId);
  // An empty result means that the task is unknown, as opposed to Locked.
  return task ? std::optional(task->Status) : std::nullopt;
}

bool TaskManager::CheckUnlock(std::int32_t groupId) {
  const net::ModuleType module = GetModule(groupId);
  return module == net::ModuleType::None || UnlockCheck::ModelUnlock(module);
}

std::string TaskManager::GetUnlockMsg(std::int32_t groupId) {
  return UnlockCheck::GetModuleLockMsg(GetModule(groupId));
}

// Doesn't look at the lock, so callers have to combine it with CheckUnlock.
bool TaskManager::IsClaimable(std::int32_t groupId) const {
  const auto& tasks = GetTaskList(groupId);
  return std::ranges::any_of(
      tasks, [](const TaskPtr& task) { return task->Status == RewardStatus::CanClaim; });
}

bool TaskManager::IsClear(std::int32_t groupId) const {
  const auto& tasks = GetTaskList(groupId);
  // A locked group counts as clear, and so does an unknown or empty one, because all_of holds for
  // an empty list.
  return !CheckUnlock(groupId) || std::ranges::all_of(tasks, [](const TaskPtr& task) {
    return task->Status == RewardStatus::Claimed;
  });
}

bool TaskManager::HasClaimableReward() const {
  return std::ranges::any_of(GroupDict, [&](const auto& entry) {
    return CheckUnlock(entry.first) && CheckShowTip(entry.first) && IsClaimable(entry.first);
  });
}

// Increments the red dot's number if any reward can be claimed. Otherwise, clears it.
void TaskManager::CheckRedDot() const {
  auto* const dots = core::Context::FindService<ui::RedDotManager>();
  if (!dots) return;
  const bool isLit = HasClaimableReward();
  dots->SetInvoke(ui::RedDotConst::HomeTasks, isLit ? 1 : 0, isLit);
}

void TaskManager::AddNoRedDotGroup(const std::vector<std::int32_t>& groupIds) {
  for (const std::int32_t id : groupIds) noRedDotGroup.insert(id);
  // Updates the dot at once instead of with the next message from the server.
  CheckRedDot();
}

}  // namespace racer::progression
