#pragma once

#include "economy/shop/goods_manager.h"
#include "economy/shop/shop_view_models.h"
#include "net/push/orders.h"

namespace racer::core {
struct EventHomeLoadEnd;
}

namespace racer::economy {

class ShopManager;

// Asks the shop to close to make room for another screen.
struct EventShopClose {};
// Published when a purchase has been delivered, whether paid in the app store (Iap) or in game
// currency (Shop).
struct EventIapSuccess {};
struct EventShopSuccess {};

// Whether goods can be bought now, or why not. An offer of several goods has the highest state of
// them.
enum class SaleState { SoldOut, Ended, OnSale };

class ShopMsgHandler : public net::ManagerMsgHandler<ShopManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;

 private:
  void OnIapSuccess(const pb::ItemChangeResp& grant);
  void OnShopSuccess(const pb::ItemChangeResp& grant);
  void OnConvertSuccess(const pb::ItemChangeResp& grant);
  void OnHomeLoadEnd(const core::EventHomeLoadEnd&);
  void OnStateReceived(const core::EventStateReceived&);
};

// The layout of the shop, as sent by the server: sections contain windows, and windows contain
// goods. Available as Context::Services<ShopManager>().
class ShopManager : public core::ManagerOf<ShopManager, ShopMsgHandler> {
 public:
  std::vector<TabViewModel> TabViewModelList;
  std::vector<WindowViewModel> WindowViewModelList;
  engine::OrderedMap<std::int32_t, std::int32_t> GoodsTab;  // tab in the main shop, by goods ID
  net::Orders Orders{net::Orders::Price::Paid};
  int FullSyncCount = 0;  // full syncs since login

  std::vector<TabViewModel> GetTabList(ShopTabType shopType) const;
  std::vector<WindowViewModel> GetWindowList(std::int32_t tabId) const;
  // Returns whether any of the goods can be bought now, wherever they are shown.
  SaleState GetSaleState(const std::vector<std::int32_t>& goodsIds) const;
  // The path of a goods item's red dot. Empty if the main shop does not show the item.
  std::string GetRedDotPath(std::int32_t goodsId) const;

  void OnShopSync(const pb::SyncShopResp& message);
  // Shows the player what they have received.
  void OnShopBuySuccess(const pb::ItemChangeResp& grant);
  // Called when the home and its red dots have loaded.
  void OnLaunched();
  void OnGoodsHintChange(const EventGoodsHitChange& hint);
  void GoodsHintEnoughCost(std::int32_t goodsId, bool show);

 private:
  SaleState GetStateOf(std::int32_t goodsId) const;
  void AddTab(const pb::ShopTabItem& tab);
  void MoveRedDots(const engine::OrderedMap<std::int32_t, std::int32_t>& before);

  // Whether a window has the goods now, by the ID of all goods that had one since the login.
  engine::OrderedMap<std::int32_t, bool> isInWindow;
  bool isLaunched = false;
};

}  // namespace racer::economy
