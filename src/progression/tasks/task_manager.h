#pragma once

#include <optional>
#include <vector>

#include "core/services/manager.h"
#include "economy/resources/reward_status.h"

namespace racer::progression {

// Tasks of a group have come, gone or changed.
struct TaskGroupUpdate {
  std::int32_t GroupId = 0;
};

// What others ask about the player's tasks. Reached with Context::FindService<TaskManager>();
// without one nobody has tasks.
class TaskManager : public core::Manager {
 public:
  virtual bool HasGroup(std::int32_t groupId) const = 0;
  // Nothing for a task that the player does not have.
  virtual std::optional<economy::RewardStatus> FindStatus(std::int32_t groupId,
                                                          std::int32_t taskId) const = 0;
  // Their tasks are shown where the items are that they bring, so they light no dot of the tasks.
  virtual void AddNoRedDotGroup(const std::vector<std::int32_t>& groupIds) = 0;
};

}  // namespace racer::progression
