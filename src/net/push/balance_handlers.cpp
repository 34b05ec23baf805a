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
  // He has heard nothing yet, and may be another player's.
  for (auto item = totals.begin(); item != totals.end();) {
    const bool isHis = core::RewardData{item->first, 0}.GetMainType() == mainType;
    item = isHis ? totals.erase(item) : std::next(item);
  }
}
void BalanceSyncHandler::UnRegisterSyncChange(core::ResMainType mainType) {
  syncChange.erase(mainType);
}

// Of what is not told any more the player has nothing. A server may also tell of no items at all.
void BalanceSyncHandler::HandleSyncChange(const pb::SyncBaseResp& resp) {
  if (resp.item().empty()) return;
  const Totals earlier = std::exchange(totals, {});
  ItemsByType items = TakeOver(resp.item());
  for (const auto& [itemId, count] : earlier) {
    const core::RewardData nothing{itemId, 0};
    if (!totals.contains(itemId)) items[nothing.GetMainType()].push_back(nothing);
  }
  Tell(items, true);
}

void BalanceSyncHandler::HandleBalanceChange(const pb::ItemBalanceResp& resp) {
  Tell(TakeOver(resp.currencybalance()), false);
}

BalanceSyncHandler::ItemsByType BalanceSyncHandler::TakeOver(const Entries& entries) {
  ItemsByType items;
  for (const auto& [itemId, entry] : UniqueEntries(entries)) {
    const core::RewardData reward{itemId, core::RewardData::ToCount(entry->value())};
    totals[itemId] = reward.ItemCnt;
    items[reward.GetMainType()].push_back(reward);
  }
  return items;
}

void BalanceSyncHandler::Tell(const ItemsByType& items, bool sync) const {
  for (const auto& [mainType, list] : items) {
    const auto found = syncChange.find(mainType);
    if (found == syncChange.end()) continue;
    // One owner's failure must not keep the others from their totals.
    engine::Guard("new item totals", [&] { Listener(found->second)(list, sync); });
  }
}

}  // namespace racer::net
