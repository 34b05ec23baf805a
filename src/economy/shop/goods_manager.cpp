/*
 * Keeps the shop's goods current from server pushes and decides which of them carry the affordable
 * hint. A full sync rebuilds the goods and the index by price item; a change replaces a single
 * entry. Both then re-evaluate the hint, as does a balance change, which uses the index to reach
 * just the goods priced in that item. Stored goods are immutable and shared, so an update swaps in
 * a new object instead of editing the one that views hold.
 */
#include "economy/shop/goods_manager.h"

#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "economy/resources/currency_manager.h"
#include "engine/base/find_value.h"
#include "net/push/ws_client_events.h"
#include "ui/items/reward_data_ext.h"

namespace racer::economy {

using engine::Bind;

RACER_PLAYER_SERVICE(GoodsManager);

void GoodsMsgHandler::AddListener() {
  routes.On(net::WsClientEvents::GoodsSync, Bind<&GoodsManager::OnGoodsSync>(&Mgr));
  routes.On(net::WsClientEvents::GoodsChange, Bind<&GoodsManager::OnGoodsChange>(&Mgr));
  core::Bus().Subscribe(Bind<&GoodsManager::ResourceCheckHint>(&Mgr));
}

Goods GoodsManager::GetGoodsViewModel(std::int32_t goodsId) const {
  return engine::GetValue(ViewModelDict, goodsId);
}

std::vector<Goods> GoodsManager::GetGoodsViewModels(
    const std::vector<std::int32_t>& goodsIds) const {
  std::vector<Goods> all;
  for (const std::int32_t id : goodsIds) {
    if (Goods goods = GetGoodsViewModel(id)) all.push_back(std::move(goods));
  }
  // Sorts by position in the last sync, whatever the order of the ids passed in: goods at
  // positions 4, 0 and 2 come back as 0, 2, 4.
  std::ranges::stable_sort(
      all, [](const Goods& a, const Goods& b) { return a->OrderIndex < b->OrderIndex; });
  return all;
}

void GoodsManager::OnGoodsSync(const pb::SyncGoodsResp& message) {
  // Remembers which hints were on, so that goods missing from the new list can be reported as off
  // below.
  const auto lit = std::exchange(GoodHintType, {});
  ViewModelDict.clear();
  ResourceGoods.clear();
  std::int32_t position = 0;
  for (const pb::GoodsItem& item : message.goods()) {
    auto goods = std::make_shared<GoodsViewModel>(GoodsViewModelExt::ToGoodsViewModel(item));
    // Set before the object is stored, since the dictionary holds pointers to const.
    goods->OrderIndex = position++;
    ViewModelDict[goods->GoodsId] = goods;
    SetResourceGoods(*goods);
    // Looks the goods up by id, so they must already be in ViewModelDict.
    GoodsHint(goods->GoodsId);
  }
  for (const auto& [goodsId, hint] : lit) {
    if (!ViewModelDict.contains(goodsId)) core::Bus().Publish(EventGoodsHitChange{goodsId});
  }
  core::Bus().Publish(EventShopTabUpdate{});
}

void GoodsManager::SetResourceGoods(const GoodsViewModel& goods) {
  // OnGoodsChange leaves the price alone, so this index needs rebuilding only on a full sync.
  ResourceGoods[goods.Price.GetResType()].insert(goods.GoodsId);
}

void GoodsManager::GoodsHint(std::int32_t goodsId) {
  const Goods goods = GetGoodsViewModel(goodsId);
  if (!goods) return;
  // The server has to ask for the hint, the player must be able to pay, and some stock must be
  // left.
  const bool isLit = goods->HintType == GoodsHintType::EnoughCost &&
                     ResHandler::ResEnough(goods->Price) && !goods->IsSoldOut();
  if (isLit) {
    GoodHintType[goodsId] = goods->HintType;
  } else {
    GoodHintType.erase(goodsId);
  }
  core::Bus().Publish(EventGoodsHitChange{goodsId, isLit ? goods->HintType : GoodsHintType::None});
}

void GoodsManager::OnGoodsChange(const pb::GoodsChangeResp& message) {
  const Goods before = GetGoodsViewModel(message.goodsid());
  if (!before) return;
  // Copies the old object, so everything the push does not carry, such as price and OrderIndex, is
  // kept.
  auto goods = std::make_shared<GoodsViewModel>(*before);
  goods->BuyLeft = message.buyleft();
  goods->ExtraRewards = ui::RewardDataExt::ToRewardData(message.extitems());
  ViewModelDict[goods->GoodsId] = goods;
  core::Bus().Publish(EventGoodsUpdate{goods});
  GoodsHint(goods->GoodsId);
}

void GoodsManager::ResourceCheckHint(const EventBalanceChanged& balance) {
  const auto* const priced = engine::FindValue(ResourceGoods, balance.ResType);
  if (!priced) return;
  // Iterates over a copy, because GoodsHint publishes events and a subscriber that triggers a sync
  // would clear the set during the loop.
  const engine::OrderedSet<std::int32_t> goodsIds = *priced;
  for (const std::int32_t goodsId : goodsIds) GoodsHint(goodsId);
}

}  // namespace racer::economy
