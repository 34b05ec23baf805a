/*
 * Holds the shop's layout and decides from it whether goods are on sale. Each ShopSync message
 * rebuilds the tabs and windows, moves the red dots to match, and then announces the new layout.
 * Deliveries complete the oldest matching order, if the goods were ordered through ShopHandler,
 * and show the player what arrived. OnLaunched() starts preloading the cards and lights the red
 * dots for hints that came earlier. From then on, syncs and hint changes keep the dots current.
 */
#include "economy/shop/shop_manager.h"

#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/services/player_services.h"
#include "economy/resources/res_anim_handler.h"
#include "economy/resources/source_manager.h"
#include "economy/shop/quick_purchase_handler.h"
#include "economy/shop/shop_handler.h"
#include "engine/base/find_value.h"
#include "engine/data/templates.h"
#include "engine/task/waits.h"
#include "net/config/boot_bundles.h"
#include "net/push/sent_requests.h"
#include "net/push/ws_client_events.h"
#include "ui/items/reward_data_ext.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::economy {

using core::Context;
using engine::Bind;
using net::ItemChangeType;

RACER_PLAYER_SERVICE(ShopManager);

namespace {

// Whether the goods are sold in the wardrobe, or to players who lack an item.
bool IsSoldElsewhere(std::int32_t goodsId) {
  // Both tables are searched by value, one entry after the other.
  return std::ranges::any_of(Context::Services<SourceManager>().ItemResSource,
                             [&](const auto& item) { return item.second.goodsid() == goodsId; }) ||
         std::ranges::any_of(
             QuickPurchaseHandler::GetShopCfg().QuickPurchase,
             [&](const auto& item) { return std::ranges::count(item.second, goodsId) > 0; });
}

std::string MakeRedDotPath(std::int32_t tabId, std::int32_t goodsId) {
  // The tab is part of the path, so goods that move to another tab get a different red dot. Goods
  // 501 in tab 2 end in ".2.Goods.501".
  return fmt::format("{}.{}.Goods.{}", ui::RedDotConst::ShopTabBtn, tabId, goodsId);
}

// Sorts a copy, so the manager's own lists keep the order in which AddTab() filled them.
template <class List>
List Ordered(List list) {
  std::ranges::stable_sort(
      list, [](const auto& a, const auto& b) { return a.OrderIndex < b.OrderIndex; });
  return list;
}

}  // namespace

void ShopMsgHandler::AddListener() {
  routes.On(net::WsClientEvents::ShopSync, Bind<&ShopManager::OnShopSync>(&Mgr));
  routes.OnGrant(ItemChangeType::IapOrderType, Bind<&ShopMsgHandler::OnIapSuccess>(this));
  routes.OnGrant(ItemChangeType::ShopBuyType, Bind<&ShopMsgHandler::OnShopSuccess>(this));
  routes.OnGrant(ItemChangeType::ItemConvert, Bind<&ShopMsgHandler::OnConvertSuccess>(this));
  core::Bus().Subscribe<core::EventHomeLoadEnd>(Bind<&ShopMsgHandler::OnHomeLoadEnd>(this));
  core::Bus().Subscribe(Bind<&ShopMsgHandler::OnStateReceived>(this));
  core::Bus().Subscribe(Bind<&ShopManager::OnGoodsHintChange>(&Mgr));
}

// A delivery does not say which order it belongs to, so it completes the oldest one.
static void EndOrder(std::string_view request) {
  net::SentRequests::Instance().Answer(request, false, [] {});
}

void ShopMsgHandler::OnConvertSuccess(const pb::ItemChangeResp& grant) {
  EndOrder(net::WsClientEvents::ShopItemConvert);
  Mgr.OnShopBuySuccess(grant);
}

// Ends no order, because app store purchases go through PaymentHandler and not through Orders.
void ShopMsgHandler::OnIapSuccess(const pb::ItemChangeResp& grant) {
  Mgr.OnShopBuySuccess(grant);
  core::Bus().Publish(EventIapSuccess{});
}

void ShopMsgHandler::OnShopSuccess(const pb::ItemChangeResp& grant) {
  // The order is completed before the event goes out, so subscribers to EventShopSuccess no longer
  // find it pending.
  EndOrder(net::WsClientEvents::ShopBuy);
  Mgr.OnShopBuySuccess(grant);
  core::Bus().Publish(EventShopSuccess{});
}

void ShopMsgHandler::OnHomeLoadEnd(const core::EventHomeLoadEnd&) { Mgr.OnLaunched(); }
// Orders from ShopHandler remember this count. Unless it rises, a lost delivery could not be made
// up for by comparing amounts.
void ShopMsgHandler::OnStateReceived(const core::EventStateReceived&) { ++Mgr.FullSyncCount; }

std::vector<TabViewModel> ShopManager::GetTabList(ShopTabType shopType) const {
  std::vector<TabViewModel> tabs;
  std::ranges::copy_if(TabViewModelList, std::back_inserter(tabs),
                       [&](const TabViewModel& tab) { return tab.ShopType == shopType; });
  return Ordered(std::move(tabs));
}

std::vector<WindowViewModel> ShopManager::GetWindowList(std::int32_t tabId) const {
  std::vector<WindowViewModel> windows;
  std::ranges::copy_if(WindowViewModelList, std::back_inserter(windows),
                       [&](const WindowViewModel& window) { return window.GetTabId() == tabId; });
  return Ordered(std::move(windows));
}

SaleState ShopManager::GetSaleState(const std::vector<std::int32_t>& goodsIds) const {
  // Relies on the order of the values in SaleState. One sold-out and one ended item give Ended,
  // and a single item on sale gives OnSale. An empty list gives SoldOut.
  SaleState best = SaleState::SoldOut;
  for (const std::int32_t id : goodsIds) best = std::max(best, GetStateOf(id));
  return best;
}

// The sale of goods ends with their window, unless they are sold elsewhere, too. Goods that never
// had a window are sold through a link.
SaleState ShopManager::GetStateOf(std::int32_t goodsId) const {
  const Goods goods = Context::Services<GoodsManager>().GetGoodsViewModel(goodsId);
  // There are three cases: no entry means that the goods have had no window since login, false
  // that their window is gone, and true that a window has them now.
  const auto window = isInWindow.find(goodsId);
  const bool isShown = window != isInWindow.end() && window->second;
  // Goods may arrive after their window. Others may leave the shop together with their window.
  if (!goods) return isShown ? SaleState::SoldOut : SaleState::Ended;
  // Tested before the window, so sold-out goods stay SoldOut even after their window has gone.
  // ShopPackDialog depends on this to stay open after a purchase.
  if (goods->IsSoldOut()) return SaleState::SoldOut;
  // The search through the other places of sale comes last, so it runs only for goods whose window
  // has gone.
  const bool isOnSale = isShown || window == isInWindow.end() || IsSoldElsewhere(goodsId);
  return isOnSale ? SaleState::OnSale : SaleState::Ended;
}

std::string ShopManager::GetRedDotPath(std::int32_t goodsId) const {
  const auto* const tab = engine::FindValue(GoodsTab, goodsId);
  return tab ? MakeRedDotPath(*tab, goodsId) : std::string();
}

void ShopManager::OnShopSync(const pb::SyncShopResp& message) {
  // The old places are kept for MoveRedDots(), which compares them with the new ones.
  const auto before = std::exchange(GoodsTab, {});
  TabViewModelList.clear();
  WindowViewModelList.clear();
  // The entries are reset, not erased. Without them, goods whose window has ended would look as if
  // they had never had one, and would count as on sale.
  for (auto& [goodsId, isNow] : isInWindow) isNow = false;
  for (const pb::ShopTabItem& tab : message.tabs()) AddTab(tab);
  MoveRedDots(before);
  // Published last, because subscribers read the new layout at once, for example to close an offer
  // that is over.
  core::Bus().Publish(EventShopTabUpdate{});
}

void ShopManager::AddTab(const pb::ShopTabItem& tab) {
  // OrderIndex is the size of the list before the tab is added, so the first tab gets 0.
  TabViewModelList.push_back({.TabId = tab.tabid(),
                              .StyleId = tab.styleid(),
                              .ShopType = static_cast<ShopTabType>(tab.tabtype()),
                              .DisplayNavbar = tab.displaynavbar() == 1,
                              .OrderIndex = static_cast<std::int32_t>(TabViewModelList.size())});
  // Starts again at 0 in each tab, so window positions can be compared only within one tab.
  std::int32_t position = 0;
  for (const pb::ShopWindowItem& window : tab.windows()) {
    WindowViewModelList.push_back(
        {.WindowId = window.windowid(),
         .StyleId = window.styleid(),
         .RefreshTs = window.refreshts(),
         .OrderIndex = position++,
         .GoodsIds = {window.goodsids().begin(), window.goodsids().end()}});
    for (const std::int32_t goodsId : window.goodsids()) isInWindow[goodsId] = true;
    // Windows of every shop type count for the sale state, but only those of the main shop give
    // their goods a tab and thus a red dot.
    if (TabViewModelList.back().ShopType != ShopTabType::MainShop) continue;
    // Goods in several tabs of the main shop keep the last one.
    for (const std::int32_t goodsId : window.goodsids()) GoodsTab[goodsId] = tab.tabid();
  }
}

// Clears the red dots of goods that have left their section, because nothing else would. Lights the
// red dots of goods whose hint was lit before the server had sent their section.
void ShopManager::MoveRedDots(const engine::OrderedMap<std::int32_t, std::int32_t>& before) {
  // Without the red dot service there is nothing to clear or light yet.
  auto* const redDots = Context::FindService<ui::RedDotManager>();
  if (!redDots) return;
  const auto isAt = [](const auto& places, std::int32_t goodsId, std::int32_t tabId) {
    const auto* const place = engine::FindValue(places, goodsId);
    return place && *place == tabId;
  };
  for (const auto& [goodsId, tabId] : before) {
    if (isAt(GoodsTab, goodsId, tabId)) continue;
    // Builds the path from the old tab, since GetRedDotPath() would already return the new one. If
    // goods 501 move from tab 2 to tab 3, this clears the dot under tab 2, and the loop below
    // lights the one under tab 3 if a hint is stored.
    redDots->SetInvoke(MakeRedDotPath(tabId, goodsId), 0, false);
  }
  if (!isLaunched) return;  // OnLaunched() lights them all
  const auto& lit = Context::Services<GoodsManager>().GoodHintType;
  for (const auto& [goodsId, tabId] : GoodsTab) {
    // Goods that stayed in their tab are left alone, as their dot is already up to date.
    if (lit.contains(goodsId) && !isAt(before, goodsId, tabId)) GoodsHintEnoughCost(goodsId, true);
  }
}

void ShopManager::OnShopBuySuccess(const pb::ItemChangeResp& grant) {
  ResAnimHandler::ShowAnim(ui::RewardDataExt::ToRewardData(grant.changes()),
                           grant.resourceanimationtype());
}

// Preloads the main shop's cards, given with their index in the window. Loads one per frame,
// shortly after the home has loaded.
static engine::Task<> PreloadCards(std::vector<std::pair<Goods, std::int32_t>> cards) {
  // The coroutine goes on after OnLaunched() has returned. It owns its list, because the parameter
  // is taken by value.
  co_await engine::Seconds(0.5);
  for (const auto& [goods, index] : cards) {
    co_await engine::NextFrame();
    ShopHandler::PreloadGoodsItem(*goods, index);
  }
}

void ShopManager::OnLaunched() {
  std::vector<std::pair<Goods, std::int32_t>> cards;
  for (const WindowViewModel& window : WindowViewModelList) {
    std::int32_t index = 0;
    for (const Goods& goods :
         Context::Services<GoodsManager>().GetGoodsViewModels(window.GoodsIds)) {
      if (GoodsTab.contains(goods->GoodsId)) cards.emplace_back(goods, index);
      // Counts goods outside the main shop, too, so that the index stays the position in the
      // window.
      ++index;
    }
  }
  engine::StartTask(PreloadCards(std::move(cards)));
  isLaunched = true;
  // A copy, so that the loop does not depend on the manager's table staying unchanged.
  const auto lit = Context::Services<GoodsManager>().GoodHintType;
  for (const auto& [goodsId, hint] : lit) OnGoodsHintChange({goodsId, hint});
}

void ShopManager::OnGoodsHintChange(const EventGoodsHitChange& hint) {
  // Any other hint type turns the dot off.
  GoodsHintEnoughCost(hint.GoodsId, hint.HintType == GoodsHintType::EnoughCost);
}

void ShopManager::GoodsHintEnoughCost(std::int32_t goodsId, bool show) {
  // Empty for goods outside the main shop, which have no dot. A hint that comes before the goods'
  // tab or the red dot service is dropped here, and MoveRedDots() or OnLaunched() makes up for it.
  const std::string path = GetRedDotPath(goodsId);
  auto* const redDots = Context::FindService<ui::RedDotManager>();
  if (!path.empty() && redDots) redDots->SetInvoke(path, show ? 1 : 0, show);
}

}  // namespace racer::economy
