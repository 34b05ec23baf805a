#include "net/push/balance_handlers.h"

#include "net/push/map_entries.h"

namespace racer::net {

void BalanceChangeHandler::RegisterItemChange(ItemChangeType type, Listener listener) {
  handerItemChange[type] = std::move(listener);
}
void BalanceChangeHandler::UnRegisterItemChange(ItemChangeType type) {
  handerItemChange.erase(type);
}

void BalanceChangeHandler::HandleItemChange(const pb::ItemChangeResp& resp) {
  const auto found = handerItemChange.find(static_cast<ItemChangeType>(resp.rewardtype()));
  if (found != handerItemChange.end()) Listener(found->second)(resp);
}

void BalanceSyncHandler::RegisterSyncChange(core::ResMainType mainType, Listener listener) {
  syncChange[mainType] = std::move(listener);
  // Forgets the totals of the type, because the new listener has not received them and may belong
  // to another player.
  for (auto item = totals.begin(); item != totals.end();) {
    const bool isHis = core::RewardData{item->first, 0}.GetMainType() == mainType;
    item = isHis ? totals.erase(item) : std::next(item);
  }
}
void BalanceSyncHandler::UnRegisterSyncChange(core::ResMainType mainType) {
  syncChange.erase(mainType);
}

void BalanceSyncHandler::HandleSyncChange(const pb::SyncBaseResp& resp) {
  HandleChange(resp.item(), true);
}
void BalanceSyncHandler::HandleBalanceChange(const pb::ItemBalanceResp& resp) {
  HandleChange(resp.currencybalance(), false);
}

// Stores and passes on the new totals in `items`. All other items keep their totals.
void BalanceSyncHandler::HandleChange(const Entries& items, bool sync) {
  engine::OrderedMap<core::ResMainType, std::vector<core::RewardData>> byType;
  for (const auto& [itemId, entry] : UniqueEntries(items)) {
    const core::RewardData reward{itemId, core::RewardData::ToCount(entry->value())};
    totals[itemId] = reward.ItemCnt;
    byType[reward.GetMainType()].push_back(reward);
  }
  for (const auto& [mainType, list] : byType) {
    const auto found = syncChange.find(mainType);
    if (found == syncChange.end()) continue;
    // Catches exceptions, so that the other listeners still receive their totals if one listener
    // fails.
    engine::Guard("new item totals", [&] { Listener(found->second)(list, sync); });
  }
}

}  // namespace racer::net
