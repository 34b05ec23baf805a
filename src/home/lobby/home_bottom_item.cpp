/*
 * Draws one tab of the navigation bar in its locked, focused and selected states and reports
 * clicks through the click callback. Lock() stores the state that Onclick() tests later.
 * SetFocusScale() uses SetFocus() for the width and adds the icon's size and lift. Running tweens
 * are killed before new ones start, so that two never drive the same property.
 */
#include "home/lobby/home_bottom_item.h"

#include <utility>

#include "engine/text/icon.h"
#include "engine/ui/layout_element.h"
#include "progression/unlock/unlock_check.h"

namespace racer::home {

using engine::Tween;

RACER_COMPONENT(HomeBottomItem);

void HomeBottomItem::Lock(bool lock) {
  // With previewOnLock, Lock(true) leaves locked false: the icon stays opaque, without a lock, and
  // can be clicked. The red dot follows the argument instead and is hidden all the same.
  locked = lock && !previewOnLock;
  redDot->SetActive(!lock);
  lockIcon->SetActive(locked);
  icon->SetAlpha(locked ? lockAlpha : 1);
}

void HomeBottomItem::Onclick() {
  // MayEnter() is asked only for a locked tab.
  if (locked && !progression::UnlockCheck::MayEnter(moduleType)) return;
  if (click) click(moduleType, true);
}

void HomeBottomItem::SetFocus(bool focus, bool anim) {
  constexpr float AniTime = 0.5f, FocusWidth = 2;
  const float width = focus ? FocusWidth : 1;
  desc->SetActive(focus);
  // Killing the old tween runs its OnKill, which sets the width that tween was heading for. This
  // must happen before the new width is set, or the old one would overwrite it.
  focusTween.Kill();
  if (!anim) return layoutElement->SetFlexibleWidth(width);
  focusTween = Tween::FlexibleWidth(*layoutElement, width, AniTime)
                   .SetEase(engine::Ease::OutCirc)
                   .OnKill([this, width] { layoutElement->SetFlexibleWidth(width); });
}

void HomeBottomItem::SetFocusScale(bool focus, bool anim) {
  constexpr float IconScale = 1.5f, Overshoot = 1.15f, StepTime = 0.1f, Lift = 35;
  SetFocus(focus, anim);
  scaleTween.Kill();
  icon->GetRect().SetAnchoredPosition({0, focus ? Lift : 0});
  if (focus && anim) {
    // The icon grows to 1.5 * 1.15 = 1.725 in 0.1 s and settles at 1.5 in another 0.1 s. The lift
    // above is applied at once.
    scaleTween = engine::Sequence(*this)
                     .Append(Tween::Scale(*icon, IconScale * Overshoot, StepTime))
                     .Append(Tween::Scale(*icon, IconScale, StepTime));
  } else {
    icon->GetRect().SetLocalScale(focus ? IconScale : 1);
  }
}

void HomeBottomItem::Selected(bool select, bool anim) {
  constexpr float AniTime = 0.5f;
  // std::exchange() stores the new state and returns the old one, so selecting an open tab again
  // counts as no change.
  const bool isChanged = select != std::exchange(isSelected, select);
  const auto pick = [select](engine::Vector2 range) { return select ? range.y : range.x; };
  desc->SetActive(select);
  selectBg->SetActive(select);
  scaleTween.Kill();
  scaleTween = engine::Sequence(*this);
  for (Tween part : {Tween::Width(*content, pick(selectBgLength), AniTime),
                     Tween::Width(*icon, pick(selectScaleHeight), AniTime),
                     Tween::AnchoredMoveY(*icon, pick(selectPosHeight), AniTime)}) {
    // Every part is inserted at time 0, so they run together. With the default ranges, selecting
    // widens the plate to 300 and the icon to 132 and raises the icon to 35.
    scaleTween.Insert(0, part.SetEase(engine::Ease::OutCirc));
  }
  // Jumps to the end values when there is nothing to animate.
  if (!isChanged || !anim) scaleTween.Complete();
}

void HomeBottomItem::SetDivided(bool isDivided) { line->SetActive(isDivided); }

}  // namespace racer::home
