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
  TaskPtr Task;  // the new state, or the last one if deleted
};

// Events for open task views.
struct TaskListener {
  engine::Event<const std::vector<const TaskGroupData*>&> OnGroupChangedAll;
  engine::Event<const TaskGroupData&> OnGroupChanged;
  engine::Event<const TaskGroupData&> OnGroupRefresh;           // LeftRefreshCount has changed
  engine::Event<const std::vector<TaskChange>&> OnTaskChanged;  // all changes of one push
};

// The progress of a task when the player last saw it.
struct TaskProgress {
  std::int32_t GroupId = 0, TaskId = 0;
  std::int64_t CurProg = 0;
};

// The player's tasks. Only the server counts progress and decides what is done. Available as
// Context::Services<TaskManager>().
class TaskManager : public core::ManagerOf<TaskManager, TaskMsgHandler>,
                    public economy::ISourceTasks {
 public:
  engine::OrderedMap<std::int32_t, TaskGroupData> GroupDict;
  TaskListener Listener;

  void Init() override;

  void OnClaimTask(const TaskData& task);
  void OnClaimAllTasks(std::int32_t groupId);
  // Requests another task to replace this one.
  void OnRefreshTask(const TaskData& task);

  // Returns the currently active groups, in the server's order.
  std::vector<const TaskGroupData*> GetTaskGroups(TaskType taskType) const;
  bool HasGroup(std::int32_t groupId) const override { return GroupDict.contains(groupId); }
  // Returns an empty list if the player does not have the group.
  const std::vector<TaskPtr>& GetTaskList(std::int32_t groupId) const;
  std::vector<TaskPtr> GetTaskListUndone(std::int32_t groupId) const;
  // Return null or nullopt if the player does not have the task.
  TaskPtr FindTask(std::int32_t groupId, std::int32_t taskId) const;
  std::optional<economy::RewardStatus> FindStatus(std::int32_t groupId,
                                                  std::int32_t taskId) const override;

  static bool CheckUnlock(std::int32_t groupId);
  static std::string GetUnlockMsg(std::int32_t groupId);
  // Whether any task in the group can be claimed.
  bool IsClaimable(std::int32_t groupId) const;
  // Whether the tasks' red dot is lit.
  bool HasClaimableReward() const;
  // Whether the group is locked or has nothing left to do.
  bool IsClear(std::int32_t groupId) const;
  bool CheckShowTip(std::int32_t groupId) const { return !noRedDotGroup.contains(groupId); }

  void CheckRedDot() const;
  // Excludes these groups from the tasks' red dot. Their tasks are shown with the items that they
  // reward.
  void AddNoRedDotGroup(const std::vector<std::int32_t>& groupIds) override;

  // Returns the tasks that have advanced since the last call. Shown in the lobby.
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
