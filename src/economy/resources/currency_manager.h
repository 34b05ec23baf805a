#pragma once

#include "core/events/launch_events.h"
#include "core/items/reward_data.h"
#include "engine/base/ordered_map.h"
#include "net/push/routes.h"

namespace racer::economy {

// Published when a balance has changed, but not for a full sync.
struct EventResChange {
  core::ResType ResType = core::ResType::None;
  std::int32_t ChangeValue = 0;  // new minus old
};

// Published when the balance of an item may have changed, also by a full sync. For views that show
// the balance. To react to rewards, use EventResChange.
struct EventBalanceChanged {
  core::ResType ResType = core::ResType::None;
};

// The player's balances of currencies and game items, as last sent by the server. Available as
// Context::Services<CurrencyManager>().
class CurrencyManager : public core::Manager {
 public:
  std::vector<core::RewardData> QueuedRewards;  // shown after the rewards on the screen

  void Init() override;
  void Dispose() override;

  // Stores absolute counts. `sync` marks a part of a full sync, during which no events are
  // published until EventStateReceived.
  void SyncData(const std::vector<core::RewardData>& items, bool sync);
  void SyncData(const core::RewardData& item, bool sync);
  // Returns 0 for an unknown item.
  std::int32_t GetResNum(core::ResType type) const;

 private:
  void OnStateReceived(const core::EventStateReceived&);
  static void Show(core::ResType type);

  net::Routes routes;
  engine::OrderedMap<core::ResType, std::int32_t> ResourceDict;
};

// Balances of the signed-in player, or 0 if no player is signed in.
struct ResHandler {
  static std::int32_t GetResCnt(core::ResType type);
  static std::int32_t GetResCnt(std::int32_t itemId) {
    return GetResCnt(static_cast<core::ResType>(itemId));
  }
  static core::RewardData GetRes(core::ResType type) {
    return {static_cast<std::int32_t>(type), GetResCnt(type)};
  }
  static bool ResEnough(core::ResType type, std::int32_t amount) {
    return GetResCnt(type) >= amount;
  }
  static bool ResEnough(const core::RewardData& cost) {
    return ResEnough(cost.GetResType(), cost.ItemCnt);
  }
  static bool ResEnough(const std::vector<core::RewardData>& costs);
};

}  // namespace racer::economy
