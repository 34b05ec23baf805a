/*
 * Builds one shop section from its tab: first the windows, then the widgets on the same object,
 * which receive the same window list. shopWindows and windowIds run in parallel, and
 * GetWindowOffset() relies on that, so each change to one must be made to the other. Init() can
 * run again on a view that is reused.
 */
#include "economy/shop/shop_tab_view.h"

#include "core/services/context.h"
#include "economy/shop/shop_handler.h"
#include "economy/shop/shop_manager.h"
#include "economy/shop/view_recycler.h"
#include "engine/scene/rect_transform.h"
#include "engine/text/text.h"

namespace racer::economy {

RACER_COMPONENT(ShopTabView);
RACER_COMPONENT(ShopTabWidgetTitle);
RACER_COMPONENT(ShopTabWidgetCd);

void ShopTabView::Init(const TabViewModel& tab, const PurchaseAction& onPurchase) {
  TabID = tab.TabId;
  StyleId = tab.StyleId;
  const auto models = core::Context::Services<ShopManager>().GetWindowList(TabID);
  ViewRecycler cache(std::exchange(shopWindows, {}));
  windowIds.clear();
  for (const WindowViewModel& model : models) {
    auto* const window =
        cache.Take(model.StyleId, tabRectTransform->GetObject(), &ShopHandler::TryGetWindowItem);
    // A window without a view is left out of both lists, which keeps their places equal.
    if (!window) continue;
    window->Init(model, onPurchase);
    shopWindows.push_back(window);
    windowIds.push_back(model.WindowId);
  }
  for (auto* const widget : GetObject().GetComponents<IShopTabWidget>()) widget->Init(tab, models);
}

void ShopTabView::Refresh(const Goods& goods) {
  for (const auto& window : shopWindows) window->Refresh(goods);
  // Runs backwards, so that erasing does not move a window that is still to be checked. If window
  // 1 of 3 goes, the last one moves to place 1 but has had its turn.
  for (std::size_t i = shopWindows.size(); i-- > 0;) {
    if (!shopWindows[i]->IsEmptied()) continue;
    engine::Destroy(&shopWindows[i]->GetObject());
    shopWindows.erase(shopWindows.begin() + static_cast<std::ptrdiff_t>(i));
    windowIds.erase(windowIds.begin() + static_cast<std::ptrdiff_t>(i));
  }
}

float ShopTabView::GetWindowOffset(std::int32_t windowId) const {
  const auto place = std::ranges::find(windowIds, windowId) - windowIds.begin();
  // An unknown ID counts as the first window.
  if (place == 0 || place == std::ssize(windowIds)) return 0;
  // Positions below the origin are negative: a y of -350 gives 350.
  return -shopWindows[static_cast<std::size_t>(place)]->GetTransform().GetLocalPosition().y;
}

void ShopTabWidgetTitle::Init(const TabViewModel& tab, const std::vector<WindowViewModel>&) {
  titleText->SetText(ShopDisplayHandler::GetTabTitle(tab.TabId));
}

void ShopTabWidgetCd::Init(const TabViewModel& tab, const std::vector<WindowViewModel>& windows) {
  // Without windows the end is 0, which means no end in RefreshTs too.
  timeLeft.Start(*refreshTime, fmt::format("cd_{}", tab.TabId),
                 windows.empty() ? 0 : windows.front().RefreshTs);
}

}  // namespace racer::economy
