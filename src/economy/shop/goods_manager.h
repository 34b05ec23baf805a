#pragma once

#include "core/items/reward_data.h"
#include "economy/shop/goods_view_model.h"
#include "engine/base/ordered_map.h"
#include "net/push/routes.h"

namespace racer::economy {

class GoodsManager;
struct EventResChange;

// Whether a goods' hint is lit has been looked at; None when it is not.
struct EventGoodsHitChange {
  std::int32_t GoodsId = 0;
  GoodsHintType HintType = GoodsHintType::None;
};

// One goods has changed.
struct EventGoodsUpdate {
  Goods GoodsViewModel;
};
// The server has listed all goods anew, or the sections and windows in which they stand. These
// lists come in any order, and one may name what the other does not.
struct EventShopTabUpdate {};

class GoodsMsgHandler : public net::ManagerMsgHandler<GoodsManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// All that the shop sells, by goods id, and which of it the player is told that he can afford.
// Reached with Context::Services<GoodsManager>().
class GoodsManager : public core::ManagerOf<GoodsManager, GoodsMsgHandler> {
 public:
  engine::OrderedMap<std::int32_t, Goods> ViewModelDict;
  engine::OrderedMap<core::ResType, engine::OrderedSet<std::int32_t>> ResourceGoods;  // by price
  engine::OrderedMap<std::int32_t, GoodsHintType> GoodHintType;                       // those lit

  // Null when there is none.
  Goods GetGoodsViewModel(std::int32_t goodsId) const;
  // Those that exist, in the order of the shop.
  std::vector<Goods> GetGoodsViewModels(const std::vector<std::int32_t>& goodsIds) const;
  // Whether one of them can still be bought.
  bool IsOnSale(const std::vector<std::int32_t>& goodsIds) const;

  void OnGoodsSync(const pb::SyncGoodsResp& message);
  void OnGoodsChange(const pb::GoodsChangeResp& message);
  void ResourceCheckHint(const EventResChange& change);
  void GoodsHint(std::int32_t goodsId);

 private:
  void SetResourceGoods(const GoodsViewModel& goods);
};

}  // namespace racer::economy
