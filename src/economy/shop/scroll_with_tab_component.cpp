/*
 * Keeps the section shown by a long page and the selected tab button in step. ScrollToItem selects
 * a button at once and then moves the page with a tween. When the player drags the page,
 * OnValueChange looks at the neighboring section in the drag direction and selects its button once
 * enough of it is in view. Both paths meet in SetButton, which stores curIndex, the state that the
 * next search starts from. Offsets here are measured downwards from the top of the content.
 */
#include "economy/shop/scroll_with_tab_component.h"

#include "economy/shop/shop_tab_view.h"
#include "economy/shop/tab_btn.h"

namespace racer::economy {

RACER_COMPONENT(ScrollWithTabComponent);

namespace {

constexpr float ScrollSeconds = 0.5f;
constexpr float ShowPro = 0.7f;  // share of the view that a section must cover to be selected

// The distance from the parent's top edge to the top of `rect`.
float GetTop(const engine::RectTransform& rect) {
  // Local y grows upwards, so the sign is turned. With position y -300, rect y -100 and height
  // 200, the top edge is at -200 and the result is 200.
  const engine::Rect area = rect.GetLocalRect();
  return -(rect.GetLocalPosition().y + area.y + area.height);
}

}  // namespace

void ScrollWithTabComponent::Init(std::vector<engine::Ref<ShopTabView>> views,
                                  std::vector<engine::Ref<TabBtn>> buttons) {
  shopItemList = std::move(views);
  shopTabBtnList = std::move(buttons);
  // On the first call curIndex is -1, so the first section is selected.
  if (!shopTabBtnList.empty()) SetButton(std::max(curIndex, 0));
}

void ScrollWithTabComponent::SetButton(int index) {
  curIndex = index;
  if (index >= std::ssize(shopItemList)) return;
  const std::int32_t tabId = shopItemList[static_cast<std::size_t>(index)]->GetTabId();
  for (const auto& button : shopTabBtnList) {
    button->SetSelect(button->TabId == tabId);
    if (button->TabId == tabId) ShowButton(button->GetRect());
  }
}

// Scrolls the button into view. The row of buttons may be wider than the screen.
void ScrollWithTabComponent::ShowButton(const engine::RectTransform& button) {
  const engine::RectTransform& row = *buttonScroll->content;
  // Centers the button where possible. For a row 1000 wide in a view of 400, 600 is hidden; a
  // button at 500 gives (500 - 200) / 600 = 0.5, and one at 100 is clamped to 0.
  const float view = buttonScroll->GetViewport().GetWidth(), hidden = row.GetWidth() - view;
  if (hidden <= 0) return;
  const float middle = button.GetLocalPosition().x - row.GetLocalRect().x;
  const float place = std::clamp((middle - view / 2) / hidden, 0.0f, 1.0f);
  engine::Tween::To(
      *buttonScroll, [this] { return buttonScroll->GetHorizontalPosition(); },
      [this](float value) { buttonScroll->SetHorizontalPosition(value); }, place, 0.25f);
}

void ScrollWithTabComponent::ScrollToItem(std::int32_t tabId, std::int32_t windowId) {
  const auto found = std::ranges::find_if(
      shopItemList, [&](const auto& view) { return view->GetTabId() == tabId; });
  if (found == shopItemList.end()) return;
  SetButton(static_cast<int>(found - shopItemList.begin()));
  ScrollContentToPos(**found, (*found)->GetWindowOffset(windowId));
}

float ScrollWithTabComponent::Clamp(float offset) const {
  const float last = content->GetHeight() - viewPort->GetHeight();
  // The lower bound is applied last: content shorter than the view makes `last` negative, and the
  // result must then be 0.
  return std::max(std::min(offset, last), 0.0f);
}

void ScrollWithTabComponent::ScrollContentToPos(const ShopTabView& target, float offset) {
  // The kill handler of a running scroll turns inertia on again, so the kill must come before
  // inertia is switched off below.
  scrolling.Kill();
  scrollView->StopMovement();
  scrollView->inertia = false;
  const float from = Clamp(content->GetAnchoredPosition().y);
  const float to = Clamp(GetTop(target.GetRect()) + offset);
  scrolling = engine::Tween::Run(*this, from, to, ScrollSeconds, [this](float value) {
                content->SetAnchoredPosition({0, value});
              }).OnKill([this] { scrollView->inertia = true; });
}

// Skips hidden sections. Returns curIndex if there is no visible one in that direction.
int ScrollWithTabComponent::FindNext(int step) const {
  for (int i = curIndex + step; i >= 0 && i < std::ssize(shopItemList); i += step) {
    if (shopItemList[static_cast<std::size_t>(i)]->IsActiveAndEnabled()) return i;
  }
  return curIndex;
}

void ScrollWithTabComponent::OnValueChange(engine::Vector2 position) {
  // Ignores the ends of the page and the movement of a scroll started by a tab, which would
  // otherwise select the sections it passes.
  if (position.y <= 0 || position.y >= 1 || scrolling) return;
  const int next = FindNext(lastV2.y > position.y ? 1 : -1);
  if (CanShow(next)) SetButton(next);
  lastV2 = position;
}

bool ScrollWithTabComponent::CanShow(int index) const {
  if (index < 0 || index >= std::ssize(shopItemList)) return false;
  const ShopTabView& view = *shopItemList[static_cast<std::size_t>(index)];
  if (!view.IsActiveAndEnabled()) return false;
  const float top = GetTop(view.GetRect()), height = view.GetRect().GetHeight();
  const float seenFrom = content->GetAnchoredPosition().y, seen = viewPort->GetHeight();
  // Going back, the view's top edge must be above the last 70% of the section: with top 1000 and
  // height 500, the offset must be below 1150.
  if (index < curIndex) return seenFrom < height * (1 - ShowPro) + top;
  // Going forward, the view's bottom edge must have passed 70% of the section, or 70% of the view
  // if the section is taller. With top 1000, height 500 and a view of 800, the offset must exceed
  // 550.
  return std::min(seen, height) * ShowPro + top < seenFrom + seen;
}

}  // namespace racer::economy
