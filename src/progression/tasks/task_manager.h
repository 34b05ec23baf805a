#pragma once

#include <optional>

#include "economy/resources/source_manager.h"
#include "engine/base/delegate.h"
#include "net/push/orders.h"
#include "net/push/routes.h"
#include "progression/tasks/task_data.h"
#include "proto/task.pb.h"

namespace racer::progression {

class TaskManager;

class TaskMsgHandler : public net::ManagerMsgHandler<TaskManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

using economy::TaskGroupUpdate;

struct TaskChange {
  pb::OpType OpType = pb::OpType_None;
  TaskPtr Task;  // as it is now; a deleted one as it was
};

// What the open views of tasks hear.
struct TaskListener {
  engine::Event<const std::vector<const TaskGroupData*>&> OnGroupChangedAll;
  engine::Event<const TaskGroupData&> OnGroupChanged;
  engine::Event<const TaskGroupData&> OnGroupRefresh;           // others may be changed now
  engine::Event<const std::vector<TaskChange>&> OnTaskChanged;  // all of one push
};

// How far a task was when the player looked last.
struct TaskProgress {
  std::int32_t GroupId = 0, TaskId = 0;
  std::int64_t CurProg = 0;
};

// The player's tasks as the server tells them: it alone counts, and decides what is done. Reached
// with Context::Services<TaskManager>().
class TaskManager : public core::ManagerOf<TaskManager, TaskMsgHandler>,
                    public economy::ISourceTasks {
 public:
  engine::OrderedMap<std::int32_t, TaskGroupData> GroupDict;
  TaskListener Listener;

  void Init() override;

  void OnClaimTask(const TaskData& task);
  void OnClaimAllTasks(std::int32_t groupId);
  // Asks for another task in its place.
  void OnRefreshTask(const TaskData& task);

  // Those whose time it is, in the server's order.
  std::vector<const TaskGroupData*> GetTaskGroups(TaskType taskType) const;
  bool HasGroup(std::int32_t groupId) const override { return GroupDict.contains(groupId); }
  // Empty for a group that the player does not have.
  const std::vector<TaskPtr>& GetTaskList(std::int32_t groupId) const;
  std::vector<TaskPtr> GetTaskListUndone(std::int32_t groupId) const;
  // Null, or nothing, for a task that the player does not have.
  TaskPtr FindTask(std::int32_t groupId, std::int32_t taskId) const;
  std::optional<economy::RewardStatus> FindStatus(std::int32_t groupId,
                                                  std::int32_t taskId) const override;

  static bool CheckUnlock(std::int32_t groupId);
  static std::string GetUnlockMsg(std::int32_t groupId);
  // Whether something in it can be claimed.
  bool IsClaimable(std::int32_t groupId) const;
  // Whether the way to the tasks has a dot for it.
  bool HasPrize() const;
  // Whether nothing is left to do in it.
  bool IsClear(std::int32_t groupId) const;
  bool CheckShowTip(std::int32_t groupId) const { return !noRedDotGroup.contains(groupId); }

  void CheckRedDot() const;
  // Their tasks are shown where the items are that they bring, so they light no dot of the tasks.
  void AddNoRedDotGroup(const std::vector<std::int32_t>& groupIds) override;

  // What has advanced since the last call. The lobby shows it.
  std::vector<TaskProgress> CleanProcessUpdate() { return std::exchange(UpdateProgressTask, {}); }

 private:
  friend TaskMsgHandler;

  void SyncTasksAll(const pb::TaskSync& message);
  void SyncTaskChanged(const pb::TaskChangeSync& message);
  void OnSyncRefresh(const pb::TaskRefreshResp& message, std::int32_t errCode);
  void OnSyncGroup(const pb::TaskGroupSync& message);
  void OnTaskClaimSuccess(const pb::ItemChangeResp& message);

  const TaskGroupData& CreateTaskGroup(const pb::TaskGroupSync& message, std::int32_t orderIndex);
  std::optional<TaskChange> HandleChange(const pb::TaskChangeDetail& change);
  void CheckProcessUpdate(const TaskGroupData& group, const TaskData& newData);
  bool IsClaimed(const TaskData& claimed) const;

  net::Orders orders;
  std::vector<TaskProgress> UpdateProgressTask;
  engine::OrderedSet<std::int32_t> noRedDotGroup;
};

}  // namespace racer::progression
