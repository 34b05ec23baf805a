#include "economy/shop/shop_ex_banner.h"

#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "economy/shop/shop_handler.h"
#include "engine/scene/copy.h"
#include "engine/tween/tween.h"
#include "engine/widgets/list_view.h"

namespace racer::economy {

using engine::Bind;

RACER_COMPONENT(ShopWindowContainerOSA);
RACER_COMPONENT(ShopExBannerSlot);
RACER_COMPONENT(ShopExBanner);

void ShopWindowContainerOSA::OnCreated() {
  core::Bus().Subscribe(Bind<&ShopWindowContainerOSA::OnRefreshGoods>(this));
}

void ShopWindowContainerOSA::Setup(const WindowViewModel& window) {
  if (shown) std::exchange(shown, {})->GetObject().SetActive(false);
  auto& view = shopWindows[window.StyleId];
  if (!view) {
    const ShopWindowItemBase* const source = ShopHandler::TryGetWindowItem(window.StyleId);
    if (!source) return;
    view = &engine::Instantiate(*source, tabRectTransform.Get());
  }
  shown = view;
  view->GetObject().SetActive(true);
  view->Init(window, &ShopHandler::OnPurchaseClick);
}

// The others are set up anew when their turn comes.
void ShopWindowContainerOSA::OnRefreshGoods(const EventGoodsUpdate& update) {
  if (!shown) return;
  shown->Refresh(update.GoodsViewModel);
  if (shown->IsEmptied()) engine::Destroy(&shown->GetObject());
}

void ShopExBannerSlot::Setup(bool isSelected) {
  imgs.at(0)->SetActive(!isSelected);
  imgs.at(1)->SetActive(isSelected);
}

void ShopExBanner::OnCreated() {
  osa->bind = Bind<&ShopExBanner::ShowPage>(this);
  core::Bus().Subscribe(Bind<&ShopExBanner::IapSuccess>(this));
}

void ShopExBanner::SetUp(std::function<void()> onIapSuccess) {
  iapSuccess = std::move(onIapSuccess);
  UpdateView();
  GetObject().SetActive(!windows.empty());
  news.Follow<EventShopTabUpdate>(*this, [this] { UpdateView(); });
  osa->GetTransform().SetLocalScale(0);
  engine::Tween::Scale(*osa, 1, 0.4f).SetEase(engine::Ease::OutBack, 0.8f);
}

std::vector<WindowViewModel> ShopExBanner::FindWindows() const {
  const auto& shop = core::Context::Services<ShopManager>();
  const auto tabs = shop.GetTabList(tabType);
  return tabs.empty() ? std::vector<WindowViewModel>() : shop.GetWindowList(tabs.front().TabId);
}

void ShopExBanner::UpdateView() {
  windows = FindWindows();
  osa->GetObject().SetActive(!windows.empty());
  SetSlots();
  osa->SetCount(static_cast<int>(windows.size()));
}

void ShopExBanner::ShowPage(engine::SceneObject& page, int index) {
  page.Require<ShopWindowContainerOSA>().Setup(windows.at(static_cast<std::size_t>(index)));
}

void ShopExBanner::SetSlots() {
  slotContent->SetActive(windows.size() > 1);
  while (slots.size() < windows.size()) {
    slots.push_back(&engine::Instantiate(*slotPreb, slotContent.Get()));
  }
  for (; slots.size() > windows.size(); slots.pop_back()) {
    engine::Destroy(&slots.back()->GetObject());
  }
  OnScrollPositionChanged({0, 0});
}

void ShopExBanner::OnScrollPositionChanged(engine::Vector2 position) {
  // The nearest page; half-way the former one.
  const float pages = static_cast<float>(slots.size()) - 1;
  const int page = static_cast<int>(std::ceil(position.x * pages - 0.5f));
  for (int i = 0; i < std::ssize(slots); ++i) slots[static_cast<std::size_t>(i)]->Setup(i == page);
}

void ShopExBanner::IapSuccess(const EventIapSuccess&) {
  if (iapSuccess) iapSuccess();
}

}  // namespace racer::economy
