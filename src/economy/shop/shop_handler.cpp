/*
 * Carries a purchase from the tap to the order. OnPurchaseClick() checks the sale state and looks
 * the goods up again. App store goods then go to PaymentHandler, while others pass through a
 * confirmation and a balance check. Purchases in game currency and conversions both end in
 * Order(), which records them in ShopManager's Orders until a delivery or a later state sync
 * settles them. The remaining methods turn style, tab and item IDs into templates, titles and
 * dialog names.
 */
#include "economy/shop/shop_handler.h"

#include "core/dialog/tips_dialog.h"
#include "core/services/context.h"
#include "economy/payment/payment_handler.h"
#include "economy/resources/currency_manager.h"
#include "economy/shop/goods_manager.h"
#include "economy/shop/quick_purchase_handler.h"
#include "economy/shop/shop_goods_item.h"
#include "economy/shop/shop_manager.h"
#include "economy/shop/shop_screens.h"
#include "economy/shop/shop_tab_view.h"
#include "economy/shop/shop_window_item.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "net/push/ws_client_events.h"

namespace racer::economy {

using core::ResMainType;
using core::RewardData;
using net::WsClientEvents;

namespace {

// Sends an order. ShopMsgHandler completes it when the goods are delivered. The push about the
// delivery may be lost with the connection. The order then counts as done if the player's state
// after the reconnect shows less of what was spent, or more of the wanted item. The amounts
// are not compared earlier, because they may change for other reasons.
template <class Event, class Request>
void Order(const Event& event, const Request& request, std::int32_t wanted,
           std::function<std::int64_t()> countRest) {
  ShopManager& shop = core::Context::Services<ShopManager>();
  // The counts are taken now, when the order is sent, and countRest is kept so that the check can
  // count again. If 500 coins were left at full sync 3, a count of 400 settles the order only once
  // the sync count has reached 4.
  shop.Orders.Give(event, request,
                   [&shop, told = shop.FullSyncCount, wanted, had = ResHandler::GetResCnt(wanted),
                    rest = countRest(), countRest] {
                     return shop.FullSyncCount > told &&
                            (countRest() < rest || ResHandler::GetResCnt(wanted) > had);
                   });
}

}  // namespace

// Expects goods that are not null.
void ShopHandler::OnPurchaseClick(const Goods& goods) {
  // Goods already shown as sold out end here without a message. For the others, CheckOnSale()
  // shows one if it fails.
  if (goods->IsSoldOut() || !CheckOnSale({goods->GoodsId})) return;
  // The goods may have been on the screen for a while.
  const Goods now = core::Context::Services<GoodsManager>().GetGoodsViewModel(goods->GoodsId);
  // `now` is not null, because GetStateOf() reports OnSale only for goods that the manager has.
  now->IsSkuPurchase() ? DoPurchase(now) : ConfirmDialog(now);
}

bool ShopHandler::CheckOnSale(const std::vector<std::int32_t>& goodsIds) {
  const SaleState state = core::Context::Services<ShopManager>().GetSaleState(goodsIds);
  if (state == SaleState::OnSale) return true;
  // An empty list counts as sold out, since GetSaleState() starts from that state.
  const bool isSoldOut = state == SaleState::SoldOut;
  core::TipsDialog::ShowDialog(engine::Localise(isSoldOut ? "ui_sold_out" : "tip_offer_over"));
  return false;
}

void ShopHandler::ConfirmDialog(const Goods& goods) {
  ShopConfirmCtx ctx;
  ctx.StyleId = goods->StyleId;
  ctx.RewardData = goods->GetMainItem();
  ctx.GoodsPrice = *goods;
  // Runs when the player confirms, which may be long after the dialog opened. `goods` still holds
  // the price that the player saw. If it was 100 and is now 120, OnPurchaseClick() starts over and
  // asks again.
  ctx.OnConfirmAction = [goods] {
    if (!CheckOnSale({goods->GoodsId})) return;
    const Goods now = core::Context::Services<GoodsManager>().GetGoodsViewModel(goods->GoodsId);
    // The player must agree to a new price.
    now->Price == goods->Price ? OnRewardExchange(now) : OnPurchaseClick(now);
  };
  core::Open<ShopConfirmDialog>(std::move(ctx));
}

void ShopHandler::OnRewardExchange(const Goods& goods) {
  const RewardData& price = goods->Price;
  const std::int32_t balance = ResHandler::GetResCnt(price.ItemId);
  if (balance >= price.ItemCnt) return DoPurchase(goods);
  // Asks only for what is missing: with a price of 100 and a balance of 30, that is 70.
  QuickPurchaseHandler::TryQuickPurchase({price.ItemId, price.ItemCnt - balance});
}

// Checks neither the sale state nor the balance, so callers must do the checks they need first.
void ShopHandler::DoPurchase(const Goods& goods) {
  if (!goods->IsSkuPurchase()) return DoBatchExchange(*goods, 1);
  PaymentHandler::Instance().GotoPayment({goods->Sku, goods->GoodsId});
}

void ShopHandler::DoBatchExchange(const GoodsViewModel& goods, std::int32_t count) {
  pb::ShopBuyReq request;
  request.set_goodsid(goods.GoodsId);
  request.set_count(count);
  // What is left is the price currency plus the purchases still allowed, so the sum drops even if
  // only one of them does. With 500 coins and 3 purchases left it is 503, and after buying one for
  // 100 it is 402. The lambda keeps IDs, not the goods, so that each call reads the current state.
  Order(WsClientEvents::ShopBuy, request, goods.GetMainItem().ItemId,
        [id = goods.GoodsId, price = goods.Price.ItemId] {
          // Null if the goods have left the shop, which then count as 0 purchases left.
          const Goods now = core::Context::Services<GoodsManager>().GetGoodsViewModel(id);
          return std::int64_t{ResHandler::GetResCnt(price)} + (now ? now->BuyLeft : 0);
        });
}

void ShopHandler::DoItemConvert(std::int32_t itemId, std::int32_t itemCount,
                                std::int32_t consumeItemId) {
  pb::ShopItemConvertReq request;
  request.set_consumeid(consumeItemId);
  request.set_convertid(itemId);
  request.set_convertcnt(itemCount);
  Order(WsClientEvents::ShopItemConvert, request, itemId,
        [consumeItemId] { return std::int64_t{ResHandler::GetResCnt(consumeItemId)}; });
}

const ShopTabView* ShopHandler::TryGetTabView(const std::string& styleId) {
  // The four lookups differ in prefix and template type. Callers must handle null.
  return engine::FindOptionalTemplate<ShopTabView>("ShopTabs/ShopTabItem_" + styleId);
}
const ShopWindowItemBase* ShopHandler::TryGetWindowItem(const std::string& styleId) {
  return engine::FindOptionalTemplate<ShopWindowItemBase>("ShopWindows/ShopWindowItem_" + styleId);
}
const ShopGoodsItemBase* ShopHandler::TryGetGoodsItem(const std::string& styleId) {
  return engine::FindOptionalTemplate<ShopGoodsItemBase>("ShopGoods/GoodsItem_" + styleId);
}
const ShopGoodsItemBase* ShopHandler::TryGetGoodsHomeItem(const std::string& styleId) {
  return engine::FindOptionalTemplate<ShopGoodsItemBase>("ShopHomeGoods/GoodsItem_home_" + styleId);
}

// Tries three sources in turn: the pack name of a window with the goods, the title from their
// card, and the name of their main item.
std::string ShopHandler::GetTitle(const GoodsViewModel& goods) {
  for (const WindowViewModel& window : core::Context::Services<ShopManager>().WindowViewModelList) {
    if (std::ranges::count(window.GoodsIds, goods.GoodsId) == 0) continue;
    const ShopWindowItemBase* const view = TryGetWindowItem(window.StyleId);
    const std::string pack = view ? view->GetPackName() : std::string();
    // A window without a pack name does not end the search, as a later one may hold the same
    // goods.
    if (!pack.empty()) return engine::Localise(pack);
  }
  const ShopGoodsItemBase* const card = TryGetGoodsItem(goods.StyleId);
  return card ? card->GetTitle(goods)
              : ui::ResDisplayHandler::GetNameText(goods.GetMainItem().ItemId);
}

void ShopHandler::PreloadGoodsItem(const GoodsViewModel& goods, std::int32_t index) {
  const ShopGoodsItemBase* const card = TryGetGoodsItem(goods.StyleId);
  // The icon is not used here. The call is made only to have it loaded.
  if (card && card->GetRewardImage()) card->GetIcon(goods.GetMainItem(), index);
}

std::string ShopHandler::GetDoubleAnimalKey(const WindowViewModel& window) {
  std::string key;
  const auto& goods = core::Context::Services<GoodsManager>().GetGoodsViewModels(window.GoodsIds);
  for (const Goods& one : goods) {
    const auto& items = one->DisplayItems;
    // Searches from the back, so the last athlete or skin of the goods counts. Goods without one
    // add nothing, not even a separator.
    const auto athlete = std::find_if(items.rbegin(), items.rend(), [](const RewardData& item) {
      return item.GetMainType() == ResMainType::Animal || item.GetMainType() == ResMainType::Skin;
    });
    if (athlete != items.rend())
      key += fmt::format("{}{}", key.empty() ? "" : "_", athlete->ItemId);
  }
  return key;
}

void ShopHandler::ShowDoubleAnimalDialog(const WindowViewModel& window) {
  const std::string name = fmt::format("ShopDoubleAnimal{}Dialog", GetDoubleAnimalKey(window));
  // The key "102_1002" gives the name "ShopDoubleAnimal102_1002Dialog". A dialog already open
  // under that name is not opened again.
  if (!core::FindOpenNamed(name)) core::OpenNamed(name, WindowViewModelsContext{{}, window});
}

std::string ShopDisplayHandler::GetTabTitle(std::int32_t tabId) {
  return engine::Localise(fmt::format("label_store_tab_{}", tabId));
}

}  // namespace racer::economy
