#pragma once

#include "core/events/launch_events.h"
#include "core/items/reward_data.h"
#include "engine/base/ordered_map.h"
#include "net/push/routes.h"

namespace racer::economy {

// A balance has changed; full syncs are silent.
struct EventResChange {
  core::ResType ResType = core::ResType::None;
  std::int32_t ChangeValue = 0;  // new minus old
};

// The balance of an item may be another one now, after a change or because the server has told all
// of them anew. For those who show it; who follows gains takes the event above.
struct EventBalance {
  core::ResType ResType = core::ResType::None;
};

// The player's balances of currencies and game items, as the server last told them. Reached with
// Context::Services<CurrencyManager>().
class CurrencyManager : public core::Manager {
 public:
  std::vector<core::RewardData> WaitingGains;  // to be shown when others have been

  void Init() override;
  void Dispose() override;

  // Stores absolute counts. `sync` marks a part of a full state: nobody is told before all of it is
  // there.
  void SyncData(const std::vector<core::RewardData>& items, bool sync);
  void SyncData(const core::RewardData& item, bool sync);
  // 0 for what was never stored.
  std::int32_t GetResNum(core::ResType type) const;

 private:
  void OnStateTold(const core::EventStateTold&);
  static void Show(core::ResType type);

  net::Routes routes;
  engine::OrderedMap<core::ResType, std::int32_t> ResourceDict;
};

// Balances of the player who is signed in; 0 when nobody is.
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
