/*
 * Marks the open tab in the bar: ChangeModule rescales the old and the new item, then FocusMove
 * sets the dividing lines and moves the tile. The tile's size and place derive from the bar's
 * width, so a screen change runs FocusMove again, without animation.
 */
#include "home/lobby/nav_bar.h"

#include "engine/ui/screen_change.h"

namespace racer::home {

using engine::Tween;

RACER_COMPONENT(NavBar);

namespace {

constexpr float MoveTime = 1.0f / 3;

}  // namespace

void NavBar::OnCreated() { engine::ScreenChange() += engine::Bind<&NavBar::OnScreenChange>(this); }

void NavBar::OnScreenChange() {
  if (currentModuleType != net::ModuleType::None) FocusMove(currentModuleType, false);
}

HomeBottomItem* NavBar::GetItemByType(net::ModuleType module) const {
  const auto found = std::ranges::find_if(
      items, [&](const auto& item) { return item->GetModuleType() == module; });
  return found == items.end() ? nullptr : found->Get();
}

void NavBar::ChangeModule(net::ModuleType module, bool isAnim) {
  HomeBottomItem* const next = GetItemByType(module);
  if (!next || module == currentModuleType) return;
  if (HomeBottomItem* const last = GetItemByType(currentModuleType)) {
    last->SetFocusScale(false, isAnim);
  }
  next->SetFocusScale(true, isAnim);
  currentModuleType = module;
  FocusMove(module, isAnim);
}

void NavBar::FocusMove(net::ModuleType module, bool isAnim) {
  // The open item is twice as wide as the others.
  const float unitWidth = GetRect().GetWidth() / static_cast<float>(items.size() + 1);
  focusRect->SetWidth(2 * unitWidth);
  float x = 0;
  bool isBesideOpen = true;  // starts true, so that the first item gets no line
  for (std::size_t i = 0; i < items.size(); ++i) {
    const bool isOpen = items[i]->GetModuleType() == module;
    // An item has its line only if neither it nor the item before it is open.
    items[i]->SetDivided(!isOpen && !isBesideOpen);
    isBesideOpen = isOpen;
    // The items before the open one are one unit wide each, so its middle is i + 1 units from the
    // left edge; x counts from the middle of the bar. With five items on a bar 600 wide, a unit is
    // 100: item 0 gives -200 and item 2 gives 0.
    if (isOpen) x = (static_cast<float>(i) + 1) * unitWidth - GetRect().GetWidth() / 2;
  }
  positionTween.Kill();
  if (isAnim) {
    positionTween = Tween::AnchoredMoveX(*focusRect, x, MoveTime);
  } else {
    focusRect->SetAnchoredX(x);
  }
}

void NavBar::AnimShowBar() {
  constexpr float Below = -131;
  showTween.Kill();
  GetRect().SetAnchoredPosition({0, Below});
  showTween = Tween::AnchoredMoveY(*this, 0, MoveTime).SetEase(aniCurve);
}

}  // namespace racer::home
