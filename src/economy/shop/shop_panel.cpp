/*
 * Fills a shop with its sections and keeps them in step with the server. A tab event loads the tab
 * list again and starts ShowTabs(), which rebuilds shopItemList over one or more frames; a goods
 * event just refreshes the views already in that list. ShopPanel adds the navigation buttons and
 * connects them to the views whenever OnTabsShown() reports progress.
 */
#include "economy/shop/shop_panel.h"

#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "economy/shop/scroll_with_tab_component.h"
#include "economy/shop/shop_handler.h"
#include "economy/shop/view_recycler.h"
#include "engine/scene/rect_transform.h"
#include "engine/task/waits.h"
#include "engine/tween/tween.h"
#include "ui/toolkit/red_dot_const.h"

namespace racer::economy {

using engine::Bind;

RACER_COMPONENT(ShopPanelBase);
RACER_COMPONENT(ShopPanel);

void ShopPanelBase::OnCreated() {
  refresh.Follow<EventShopTabUpdate>(*this, [this] { OnRefreshTabs(); });
  core::Bus().Subscribe(Bind<&ShopPanelBase::OnRefreshGoods>(this));
}

void ShopPanelBase::OnFirstFrame() {
  // `showing` keeps its ID after the task has ended, so it also tells whether a refresh was ever
  // started.
  if (!showing) Init();  // the shop is not in a dialog that has called Init()
}

void ShopPanelBase::OnRefreshTabs() {
  // Must come first: an older task that is still waiting would go on adding its views to the same
  // shopItemList.
  engine::StopTask(showing);
  tabViewModels = core::Context::Services<ShopManager>().GetTabList(tabType);
  showing = engine::StartTask(ShowTabs());
}

// Also runs while the home is hidden, because the server may change the shop during that time.
engine::Task<> ShopPanelBase::ShowTabs() {
  const engine::Ref self(this);
  ViewRecycler cache(std::exchange(shopItemList, {}));
  bool isNew = false;
  // Loops over a copy, because tabViewModels is a member and the loop can be suspended between two
  // tabs.
  for (const TabViewModel& tab : std::vector(tabViewModels)) {
    // Waits only after a tab that needed a new view. With tabs reused, new, reused, the first two
    // share a frame and the third comes in the next.
    if (std::exchange(isNew, false)) {
      OnTabsShown();
      co_await engine::NextFrame();
      if (!self) co_return;
    }
    const auto findNew = [&isNew](const std::string& styleId) {
      isNew = true;
      return ShopHandler::TryGetTabView(styleId);
    };
    auto* const view = cache.Take(tab.StyleId, content->GetObject(), findNew);
    if (!view) continue;
    view->Init(tab, &ShopHandler::OnPurchaseClick);
    shopItemList.push_back(view);
    if (isNew) PopIn(*view);
  }
  OnTabsShown();
}

void ShopPanelBase::OnRefreshGoods(const EventGoodsUpdate& update) {
  for (const auto& tab : shopItemList) tab->Refresh(update.GoodsViewModel);
}

void ShopPanel::OnRefreshTabs() {
  ShopPanelBase::OnRefreshTabs();
  std::vector<TabViewModel> shown = tabViewModels;
  std::erase_if(shown, [](const TabViewModel& tab) { return !tab.DisplayNavbar; });
  if (!tabBtnPool) tabBtnPool.emplace(shopTabBtn);
  const auto buttons = tabBtnPool->InstantiateAll(static_cast<int>(shown.size()), *tabBtnContent);
  for (std::size_t i = 0; i < buttons.size(); ++i) {
    // Copied out of `shown`, which is gone when the button is clicked.
    const std::int32_t tabId = buttons[i]->TabId = shown[i].TabId;
    buttons[i]->Init(
        ShopDisplayHandler::GetTabTitle(tabId), [this, tabId] { ScrollTo(tabId); },
        fmt::format("{}.{}", ui::RedDotConst::ShopTabBtn, tabId));
  }
  // ShowTabs() calls this hook on its own schedule, so call it again now that the buttons match
  // the new tabs.
  OnTabsShown();
}

void ShopPanel::PopIn(ShopTabView& tab) {
  float delay = 0;
  for (auto* const card : tab.GetComponentsInChildren<ShopGoodsItemBase>()) {
    card->GetTransform().SetLocalScale(0.9f);
    // The cards follow each other: the fourth has a delay of 0.12 and reaches full size at 0.32.
    engine::Tween::Scale(*card, 1, 0.2f).SetEase(engine::Ease::OutBack).SetDelay(delay);
    delay += 0.04f;
  }
}

void ShopPanel::OnTabsShown() {
  // The base can report views before the first buttons exist.
  if (!tabBtnPool) return;
  const auto buttons = tabBtnPool->GetAllActivationItem();
  scrollWithTabComponent->Init(shopItemList, {buttons.begin(), buttons.end()});
}

void ShopPanel::ScrollTo(std::int32_t tabId) {
  engine::StartTask(*this, ScrollWhenComplete(tabId));
}

engine::Task<> ShopPanel::ScrollWhenComplete(std::int32_t tabId) {
  // Waits for at least one end of frame, even if all sections are already in place.
  do {
    co_await engine::EndOfFrame();
  } while (!IsComplete());
  scrollWithTabComponent->ScrollToItem(tabId);
}

}  // namespace racer::economy
