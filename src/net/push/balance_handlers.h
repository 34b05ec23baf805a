#pragma once

#include <map>
#include <vector>

#include "core/items/reward_data.h"
#include "engine/base/delegate.h"
#include "engine/base/ordered_map.h"
#include "net/ws/pb.h"

namespace racer::net {

// The operation that granted items to the player.
enum class ItemChangeType {
  CawRandomType = 1,
  GoldRushType = 4,
  IdleClaimType = 5,
  IapOrderType = 6,
  AthleteDelType = 7,
  PvpType = 8,
  CareerRoadType = 9,
  AthleteUpgradeStar = 12,
  ShopBuyType = 13,
  MailType = 14,
  ChapterFinishType = 15,
  ChapterBoxType = 16,
  PvpLeagueType = 19,
  ItemConvert = 21,
  ClawSkinItem = 22,
  TaskClaim = 23,
  AdvertiseMultiplier = 24,
  HubGameStageReward = 25
};

// Passes each grant of items to the feature that shows grants of its type. Each type has one
// listener.
class BalanceChangeHandler {
 public:
  using Listener = engine::Delegate<void(const pb::ItemChangeResp&)>;

  // Replaces the type's earlier listener.
  void RegisterItemChange(ItemChangeType type, Listener listener);
  void UnRegisterItemChange(ItemChangeType type);
  void HandleItemChange(const pb::ItemChangeResp& resp);

 private:
  std::map<ItemChangeType, Listener> handerItemChange;
};

// Passes new totals of the player's items to the features that use them. Each main type has one
// listener, which receives all new totals of that type in one call. `sync` is true for the totals
// that the server sends on connecting, and false for later changes.
class BalanceSyncHandler {
 public:
  using Listener = engine::Delegate<void(const std::vector<core::RewardData>& items, bool sync)>;
  using Totals = engine::OrderedMap<std::int32_t, std::int32_t>;  // by item id

  // Replaces the type's earlier listener.
  void RegisterSyncChange(core::ResMainType mainType, Listener listener);
  void UnRegisterSyncChange(core::ResMainType mainType);
  void HandleSyncChange(const pb::SyncBaseResp& resp);
  void HandleBalanceChange(const pb::ItemBalanceResp& resp);
  // The latest totals of all types.
  const Totals& GetTotals() const { return totals; }

 private:
  using Entries = google::protobuf::RepeatedPtrField<pb::Int64Entry>;
  void HandleChange(const Entries& items, bool sync);

  std::map<core::ResMainType, Listener> syncChange;
  Totals totals;
};

}  // namespace racer::net
