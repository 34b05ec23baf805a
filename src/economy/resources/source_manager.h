#pragma once

#include <optional>
#include <vector>

#include "core/items/reward_data.h"
#include "economy/resources/reward_status.h"
#include "engine/base/ordered_map.h"
#include "engine/math/math.h"
#include "net/push/routes.h"
#include "net/ws/pb.h"

namespace racer::engine {
class Transform;
}

namespace racer::economy {

class SourceManager;

// Published when a task that rewards an item may have become claimable, or may have stopped being
// claimable.
struct EventSourceTaskRedDot {};

// Published when tasks of a group were added, removed or changed.
struct TaskGroupUpdate {
  std::int32_t GroupId = 0;
};

// The tasks that reward items. Implemented by the task manager.
class ISourceTasks {
 public:
  virtual ~ISourceTasks() = default;
  virtual bool HasGroup(std::int32_t groupId) const = 0;
  // Returns nullopt if the player does not have the task.
  virtual std::optional<RewardStatus> FindStatus(std::int32_t groupId,
                                                 std::int32_t taskId) const = 0;
  // Excludes these groups from the tasks' red dot, because the items' screens show them.
  virtual void AddNoRedDotGroup(const std::vector<std::int32_t>& groupIds) = 0;
};

class SourceMsgHandler : public net::ManagerMsgHandler<SourceManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// Knows where the player can get more of each item: a screen and, for some items, a task. Available
// as Context::Services<SourceManager>().
class SourceManager : public core::ManagerOf<SourceManager, SourceMsgHandler> {
 public:
  engine::OrderedMap<std::int32_t, pb::ItemResSource> ItemResSource;  // by item id
  engine::Ref<ISourceTasks> Tasks;                                    // null without a TaskManager

  void Init() override;

  void SyncItemResSource(const pb::ItemResSourceSync& message);
  // Whether a task that rewards the item can be claimed.
  bool ItemTaskStatus(std::int32_t itemId) const;
  // Whether a task that rewards any skin of the species can be claimed.
  bool SkinTaskSourceRedDot(std::int32_t modelId) const;

 private:
  void UpdateTaskSource();
  void RefreshTask() const;
  void OnTaskGroupUpdate(const TaskGroupUpdate& update);

  engine::OrderedSet<std::int32_t> TaskGroupIds;  // groups with tasks that reward items
};

struct ResSourceHandler {
  // Returns null if the item has no source.
  static const pb::ItemResSource* GetSourceDefault(std::int32_t itemId);
  // Tells the player that they have too little, and offers to lead them to where they can get more.
  static void ResNotEnoughTip(core::ResType type);
  static void ResGoNotEnough(const pb::ItemResSource& source);
  static void Redirect(const pb::ItemResSource& source);
  // Shows the item's name in a bubble. The offset is in world units.
  static void ShowResourceTip(const core::RewardData& reward, engine::Transform& at,
                              engine::Vector2 offset);
};

}  // namespace racer::economy
