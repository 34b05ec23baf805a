/*
 * Shows shop windows as pages to swipe, with a dot for each page. SetUp calls UpdateView, which
 * collects the windows, tells the list how many there are and adjusts the dots; the list then asks
 * ShowPage to fill a page, and a container on that page creates the view for the window's style.
 * After SetUp, changes to tabs or goods run UpdateView again. The scroll position determines
 * `page`, which UpdateView uses to stay on the same window.
 */
#include "economy/shop/shop_ex_banner.h"

#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "economy/shop/shop_handler.h"
#include "economy/shop/view_recycler.h"
#include "engine/scene/copy.h"
#include "engine/tween/tween.h"
#include "engine/widgets/list_view.h"

namespace racer::economy {

using engine::Bind;

RACER_COMPONENT(ShopWindowContainerOSA);
RACER_COMPONENT(ShopExBannerSlot);
RACER_COMPONENT(ShopExBanner);

void ShopWindowContainerOSA::Setup(const WindowViewModel& window) {
  // The current view is handed to the cache before Take, so that it is available for the new
  // window. `shown` is empty if Take finds no view for the style.
  ViewRecycler cache(std::vector{std::exchange(shown, {})});
  shown = cache.Take(window.StyleId, *tabRectTransform, &ShopHandler::TryGetWindowItem);
  if (shown) shown->Init(window, &ShopHandler::OnPurchaseClick);
}

void ShopExBannerSlot::Setup(bool isSelected) {
  // The template must supply both images, since at() throws otherwise.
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
  // Needs the windows found by UpdateView. Later updates switch only the list inside on or off,
  // not the banner itself.
  GetObject().SetActive(!windows.empty());
  refresh.Follow<EventShopTabUpdate, EventGoodsUpdate>(*this, [this] { UpdateView(); });
  osa->GetTransform().SetLocalScale(0);
  engine::Tween::Scale(*osa, 1, 0.4f).SetEase(engine::Ease::OutBack, 0.8f);
}

// The windows that have something to show.
std::vector<WindowViewModel> ShopExBanner::FindWindows() const {
  const auto& shop = core::Context::Services<ShopManager>();
  const auto tabs = shop.GetTabList(tabType);
  if (tabs.empty()) return {};
  // Only the first tab of the type supplies windows.
  std::vector<WindowViewModel> found = shop.GetWindowList(tabs.front().TabId);
  std::erase_if(found, [](const WindowViewModel& window) {
    const auto* const view = ShopHandler::TryGetWindowItem(window.StyleId);
    return !view || view->GetGoodsViewModels(window).empty();
  });
  return found;
}

void ShopExBanner::UpdateView() {
  // Read before `windows` is replaced, because `page` is an index into the old list. With windows
  // 11, 12, 13 and page 1, the id is 12; if 11 disappears, the list jumps to index 0.
  const std::int32_t shown = page < std::ssize(windows) ? windows[page].WindowId : 0;
  windows = FindWindows();
  osa->GetObject().SetActive(!windows.empty());
  osa->SetCount(static_cast<int>(windows.size()));
  const auto same = std::ranges::find(windows, shown, &WindowViewModel::WindowId);
  if (same != windows.end()) osa->JumpTo(static_cast<int>(same - windows.begin()));
  SetSlots();
}

void ShopExBanner::ShowPage(engine::SceneObject& page, int index) {
  // The parameter `page` hides the member of the same name here.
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
  // Runs after the number of dots matches the windows, as both the page and the selected dot are
  // derived from that number.
  OnScrollPositionChanged(osa->GetScroll().GetNormalizedPosition());
}

void ShopExBanner::OnScrollPositionChanged(engine::Vector2 position) {
  // The nearest page, or the previous one if exactly halfway.
  const float last = std::max(static_cast<float>(slots.size()) - 1, 0.0f);
  // With three dots `last` is 2: position 0.25 gives ceil(0) = 0, and 0.3 gives ceil(0.1) = 1. The
  // clamp covers scrolling past the ends and an empty list.
  page = static_cast<int>(std::clamp(std::ceil(position.x * last - 0.5f), 0.0f, last));
  for (int i = 0; i < std::ssize(slots); ++i) slots[static_cast<std::size_t>(i)]->Setup(i == page);
}

void ShopExBanner::IapSuccess(const EventIapSuccess&) {
  // The subscription starts in OnCreated, so an event may arrive before SetUp has supplied a
  // callback.
  if (iapSuccess) iapSuccess();
}

}  // namespace racer::economy
