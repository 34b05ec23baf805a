#pragma once

#include "core/items/reward_data.h"
#include "engine/base/ordered_map.h"
#include "engine/math/math.h"
#include "net/push/routes.h"
#include "net/ws/pb.h"

namespace racer::engine {
class Transform;
}
namespace racer::progression {
struct TaskGroupUpdate;
}

namespace racer::economy {

class SourceManager;

// A task that brings an item may be claimable now, or no more.
struct EventSourceTaskRedDot {};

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

  void Init() override;

  void SyncItemResSource(const pb::ItemResSourceSync& message);
  // Whether a task that brings the item can be claimed.
  bool ItemTaskStatus(std::int32_t itemId) const;
  // The same for any skin of the species.
  bool SkinTaskSourceRedDot(std::int32_t modelId) const;

 private:
  void UpdateTaskSource();
  void RefreshTask() const;
  void OnTaskGroupUpdate(const progression::TaskGroupUpdate& update);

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
