#pragma once

#include "economy/shop/goods_manager.h"
#include "economy/shop/shop_view_models.h"
#include "net/push/orders.h"

namespace racer::core {
struct EventHomeLoadEnd;
}

namespace racer::economy {

class ShopManager;

// Asks the shop to make room for another screen.
struct EventShopClose {};
// What was bought in the phone's store, or for something that the player had, is his.
struct EventIapSuccess {};
struct EventShopSuccess {};

class ShopMsgHandler : public net::ManagerMsgHandler<ShopManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;

 private:
  void OnIapSuccess(const pb::ItemChangeResp& grant);
  void OnShopSuccess(const pb::ItemChangeResp& grant);
  void OnConvertSuccess(const pb::ItemChangeResp& grant);
  void OnHomeLoadEnd(const core::EventHomeLoadEnd&);
  void OnStateTold(const core::EventStateTold&);
};

// How the server has arranged the goods: sections, windows in them, goods in these. Reached with
// Context::Services<ShopManager>().
class ShopManager : public core::ManagerOf<ShopManager, ShopMsgHandler> {
 public:
  std::vector<TabViewModel> TabViewModelList;
  std::vector<WindowViewModel> WindowViewModelList;
  engine::OrderedMap<std::int32_t, std::int32_t> GoodsTab;  // of the main shop, by goods id
  net::Orders Orders{net::Orders::Price::Paid};
  int StatesTold = 0;  // since the login

  std::vector<TabViewModel> GetTabList(ShopTabType shopType) const;
  std::vector<WindowViewModel> GetWindowList(std::int32_t tabId) const;
  // The path of a goods' own red dot; empty for what the main shop does not show.
  std::string GetRedDotPath(std::int32_t goodsId) const;

  void OnShopSync(const pb::SyncShopResp& message);
  // Shows what the player has got.
  void OnShopBuySuccess(const pb::ItemChangeResp& grant);
  // The home is there, and the red dots with it.
  void OnLaunched();
  void OnGoodsHintChange(const EventGoodsHitChange& hint);
  void GoodsHintEnoughCost(std::int32_t goodsId, bool show);

 private:
  void AddTab(const pb::ShopTabItem& tab);
  void MoveRedDots(const engine::OrderedMap<std::int32_t, std::int32_t>& before);

  bool isLaunched = false;
};

}  // namespace racer::economy
