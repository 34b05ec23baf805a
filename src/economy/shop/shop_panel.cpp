#include "economy/shop/shop_panel.h"

#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "core/settings/timer.h"
#include "economy/shop/reused_views.h"
#include "economy/shop/scroll_with_tab_component.h"
#include "economy/shop/shop_handler.h"
#include "engine/scene/rect_transform.h"
#include "progression/unlock/unlock_check.h"
#include "ui/toolkit/red_dot_const.h"

namespace racer::economy {

using engine::Bind;

RACER_COMPONENT(ShopPanelBase);
RACER_COMPONENT(ShopPanel);
RACER_COMPONENT(ShopHomePanel);

void ShopPanelBase::OnCreated() {
  core::Bus().Subscribe(Bind<&ShopPanelBase::OnShopTabUpdate>(this));
  core::Bus().Subscribe(Bind<&ShopPanelBase::OnRefreshGoods>(this));
}

void ShopPanelBase::OnRefreshTabs() {
  tabViewModels = core::Context::Services<ShopManager>().GetTabList(tabType);
  ReusedViews cache(std::exchange(shopItemList, {}));
  for (const TabViewModel& tab : tabViewModels) {
    auto* const view = cache.Take(tab.StyleId, content->GetObject(), &ShopHandler::TryGetTabView);
    if (!view) continue;
    view->Init(tab, &ShopHandler::OnPurchaseClick);
    shopItemList.push_back(view);
  }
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
    const std::int32_t tabId = buttons[i]->TabId = shown[i].TabId;
    buttons[i]->Init(
        ShopDisplayHandler::GetTabTitle(tabId), [this, tabId] { OnTabClick(tabId); },
        fmt::format("{}.{}", ui::RedDotConst::ShopTabBtn, tabId));
  }
  scrollWithTabComponent->Init(shopItemList, {buttons.begin(), buttons.end()});
}

void ShopPanel::OnTabClick(std::int32_t tabId) {
  scrollWithTabComponent->ScrollToItem(tabId);
  core::AudioController::PlayShotWithLoad(core::AudioConstant::SfxConfirm);
}

void ShopPanel::ScrollTo(std::int32_t tabId) {
  core::Timer::ScheduleEndOfFrame([this, tabId] { scrollWithTabComponent->ScrollToItem(tabId); },
                                  *this);
}

void ShopHomePanel::OnRefreshTabs() {
  ShopPanelBase::OnRefreshTabs();
  Refresh();
}

void ShopHomePanel::Refresh() {
  const bool isOpen = progression::UnlockCheck::ModelUnlock(net::ModuleType::Shop);
  content->GetObject().SetActive(isOpen && !shopItemList.empty());
}

}  // namespace racer::economy
