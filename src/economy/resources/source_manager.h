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

// A task that brings an item may be claimable now, or no more.
struct EventSourceTaskRedDot {};

// Tasks of a group have come, gone or changed.
struct TaskGroupUpdate {
  std::int32_t GroupId = 0;
};

// The tasks that bring items. Their manager is it.
class ISourceTasks {
 public:
  virtual ~ISourceTasks() = default;
  virtual bool HasGroup(std::int32_t groupId) const = 0;
  // Nothing for a task that the player does not have.
  virtual std::optional<RewardStatus> FindStatus(std::int32_t groupId,
                                                 std::int32_t taskId) const = 0;
  // They are shown where the items are, so they light no dot of the tasks.
  virtual void AddNoRedDotGroup(const std::vector<std::int32_t>& groupIds) = 0;
};

class SourceMsgHandler : public net::ManagerMsgHandler<SourceManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// Where the player gets more of each item: a screen, and for some a task. Reached with
// Context::Services<SourceManager>().
class SourceManager : public core::ManagerOf<SourceManager, SourceMsgHandler> {
 public:
  engine::OrderedMap<std::int32_t, pb::ItemResSource> ItemResSource;  // by item id
  engine::Ref<ISourceTasks> Tasks;                                    // none before they are known

  void Init() override;

  void SyncItemResSource(const pb::ItemResSourceSync& message);
  // Whether a task that brings the item can be claimed.
  bool ItemTaskStatus(std::int32_t itemId) const;
  // The same for any skin of the species.
  bool SkinTaskSourceRedDot(std::int32_t modelId) const;

 private:
  void UpdateTaskSource();
  void RefreshTask() const;
  void OnTaskGroupUpdate(const TaskGroupUpdate& update);

  engine::OrderedSet<std::int32_t> TaskGroupIds;  // with tasks that bring items
};

struct ResSourceHandler {
  // Null when the item has none.
  static const pb::ItemResSource* GetSourceDefault(std::int32_t itemId);
  // Tells the player that he has too little, and leads him to where there is more.
  static void ResNotEnoughTip(core::ResType type);
  static void ResGoNotEnough(const pb::ItemResSource& source);
  static void Redirect(const pb::ItemResSource& source);
  // The item's name in a bubble; the offset is in world units.
  static void ShowResourceTip(const core::RewardData& reward, engine::Transform& at,
                              engine::Vector2 offset);
};

}  // namespace racer::economy
