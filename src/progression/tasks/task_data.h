#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "economy/resources/reward_status.h"
#include "engine/base/ordered_map.h"
#include "ui/redirect/redirect_manager.h"

namespace racer::progression {

// A task and its rewards. Changes create a new record, so that views can keep the one they show.
struct TaskData {
  std::int32_t TaskId = 0, GroupId = 0;
  std::int64_t CurProg = 0, Prog = 1;                  // current and required progress
  ui::RedirectType JumpType = ui::RedirectType::None;  // where the task can be done
  economy::RewardStatus Status = economy::RewardStatus::Locked;
  std::vector<core::RewardData> Rewards;
};
using TaskPtr = std::shared_ptr<const TaskData>;

enum class TaskClickType { Seek, Jump, Refresh };  // the buttons of a task; Seek: claim

enum class TaskType { All = 0, MainLevel = 1, Daily = 2, Session = 4 };

struct TaskGroupData {
  // The groups that the game knows. All others are unlocked from the start.
  static constexpr std::int32_t Career = 1, Daily = 2, Season = 3;

  std::int32_t Id = 0;
  progression::TaskType TaskType = progression::TaskType::All;
  // How many tasks may be replaced in total, and how many of these are left.
  std::int32_t RefreshCount = 0, LeftRefreshCount = 0;
  std::int64_t StartTime = 0, EndTime = 0;             // 0 or less: no end
  std::int32_t OrderIndex = 0;                         // position among the groups
  engine::OrderedMap<std::int32_t, TaskPtr> TaskDict;  // by ID, in order of arrival
  std::vector<TaskPtr> SortTaskList;                   // most advanced first

  void Sort();
};

struct TaskExt {
  // What the player has to do, in their language.
  static std::string GetTaskContext(const TaskData& task);
  static std::string GetTaskName(const TaskData& task);
  // The descriptions of all unfinished tasks in the group.
  static std::vector<std::string> GetTaskGroupStrings(std::int32_t groupId);
};

}  // namespace racer::progression
