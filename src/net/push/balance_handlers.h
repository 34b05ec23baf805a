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

// Passes each grant of items to the one feature that shows grants of its type.
class BalanceChangeHandler {
 public:
  using Listener = engine::Delegate<void(const pb::ItemChangeResp&)>;

  // Replaces an earlier listener of the type.
  void RegisterItemChange(ItemChangeType type, Listener listener);
  void UnRegisterItemChange(ItemChangeType type);
  void HandleItemChange(const pb::ItemChangeResp& resp);

 private:
  std::map<ItemChangeType, Listener> handerItemChange;
};

// Passes new item totals to the one listener of each main type, all totals of a type in one call.
// `sync` is true for the state that the server sends on connecting, and false for changes since
// then.
class BalanceSyncHandler {
 public:
  using Listener = engine::Delegate<void(const std::vector<core::RewardData>& items, bool sync)>;
  using Totals = engine::OrderedMap<std::int32_t, std::int32_t>;  // by item id

  // Replaces an earlier listener of the type.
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
