#pragma once

#include "core/items/reward_data.h"
#include "economy/shop/goods_view_model.h"
#include "engine/base/ordered_map.h"
#include "net/push/routes.h"

namespace racer::economy {

class GoodsManager;
struct EventBalanceChanged;

// Published when the hint on a goods item has been re-evaluated. HintType is None if the hint is
// off.
struct EventGoodsHitChange {
  std::int32_t GoodsId = 0;
  GoodsHintType HintType = GoodsHintType::None;
};

// Published when a goods item has changed.
struct EventGoodsUpdate {
  Goods GoodsViewModel;
};
// Published when the server has sent a new list of all goods, or of the shop's sections and
// windows. The two lists arrive in any order, and either may refer to something that the other
// lacks.
struct EventShopTabUpdate {};

class GoodsMsgHandler : public net::ManagerMsgHandler<GoodsManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// All goods in the shop, by goods ID, and those marked as affordable. Available as
// Context::Services<GoodsManager>().
class GoodsManager : public core::ManagerOf<GoodsManager, GoodsMsgHandler> {
 public:
  engine::OrderedMap<std::int32_t, Goods> ViewModelDict;
  // Goods IDs, by the item that the goods cost.
  engine::OrderedMap<core::ResType, engine::OrderedSet<std::int32_t>> ResourceGoods;
  engine::OrderedMap<std::int32_t, GoodsHintType> GoodHintType;  // hints that are on, by goods ID

  // Returns null if there are no such goods.
  Goods GetGoodsViewModel(std::int32_t goodsId) const;
  // Returns the goods with these IDs in shop order. Leaves out goods that do not exist.
  std::vector<Goods> GetGoodsViewModels(const std::vector<std::int32_t>& goodsIds) const;

  void OnGoodsSync(const pb::SyncGoodsResp& message);
  void OnGoodsChange(const pb::GoodsChangeResp& message);
  void ResourceCheckHint(const EventBalanceChanged& balance);
  void GoodsHint(std::int32_t goodsId);

 private:
  void SetResourceGoods(const GoodsViewModel& goods);
};

}  // namespace racer::economy
