/*
 * Places a panel and its arrow at a world position within a container, and closes them after a
 * time or on a touch elsewhere. Setup runs once and records the initial values. ShowTips measures
 * the panel, has Place position the parts and starts the animation. While the bubble is showing,
 * OnUpdate calls CheckClose, which leads to OnClose directly or through the fade in AutoClose.
 * OnClose restores the recorded values and raises onBubbleClose.
 */
#include "ui/bubbles/tips_bubble.h"

#include "core/kits/dizoz_ivi.h"
#include "engine/input/input.h"
#include "engine/loop/time.h"
#include "engine/ui/screen_change.h"
#include "engine/ui/screen_points.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(TipsBubbleShowAnim);
RACER_COMPONENT(BubbleComplexShowAnim);
RACER_COMPONENT(BubbleSampleScaleShowAnim);
RACER_COMPONENT(TipsBubbleBase);

namespace {

constexpr float GrowTime = 0.2f, FadeInTime = 0.1f, FadeOutTime = 0.3f;
constexpr float FirstAlpha = 0.3f, FirstScale = 0.6f;
// How far the arrow may be from the panel's center, as a fraction of the panel's length. Keeps the
// arrow away from the corners.
constexpr float ArrowReach = 0.425f;

}  // namespace

void BubbleComplexShowAnim::Play() {
  Kill();
  core::DizozIvi::SetCanvasGroupActive(*canvasGroup, true);
  canvasGroup->SetAlpha(FirstAlpha);
  content->SetLocalScale(FirstScale);
  anim = Sequence(*this)
             .Append(Tween::Fade(*canvasGroup, 1, FadeInTime))
             .Join(Tween::Scale(*content, 1, GrowTime).SetEase(Ease::OutBack));
}

void BubbleSampleScaleShowAnim::Play() {
  Kill();
  core::DizozIvi::SetCanvasGroupActive(*canvasGroup, true);
  content->SetLocalScale(0);
  anim = Tween::Scale(*content, 1, GrowTime).SetEase(Ease::OutBack);
}

void TipsBubbleBase::OnCreated() { Setup(); }

void TipsBubbleBase::Setup() {
  // The show methods call Setup too, which covers a bubble that is shown before OnCreated. Later
  // calls end here, so ScreenChange is bound once.
  if (std::exchange(isLoaded, true)) return;
  ScreenChange() += Bind<&TipsBubbleBase::HideTips>(this);  // the bubble's target has moved
  if (advancedLayoutElement) recordMaxWidth = advancedLayoutElement->GetMaxWidth();
  recordOffset = offset;
  showAnim = GetComponent<TipsBubbleShowAnim>();
  InitSetup();
}

void TipsBubbleBase::InitSetup() {
  sourceParent = GetObject().GetParent();
  CalculateRange();
  contentOffset = content->GetAnchoredPosition() - arrow->GetAnchoredPosition();
  core::DizozIvi::SetCanvasGroupActive(*canvasGroup, false);
}

void TipsBubbleBase::SetLayoutType(LayoutType value) {
  layoutType = value;
  CalculateRange();
  contentOffset = content->GetAnchoredPosition() - arrow->GetAnchoredPosition();
}

void TipsBubbleBase::CalculateRange() {
  RebuildLayout(*content);
  const int axis = layoutType == LayoutType::Horizontal ? 0 : 1;
  const float room = container->GetSize()[axis], length = content->GetSize()[axis];
  // With a container of 1000 and a panel of 400, the panel may be placed from -300 to 300, and
  // arrowOffset is 170.
  max = (room - length) / 2;
  min = -max;
  arrowOffset = ArrowReach * length;
}

void TipsBubbleBase::ShowTips(Transform& at) {
  const RectTransform* rect = at.GetObject().GetRect();
  ShowTips(rect ? rect->ToWorld(Vector3(rect->GetLocalRect().Center(), 0)) : at.GetPosition());
  // Comes after the placement, which resets the local position and scale under the current parent.
  if (FollowTarget) GetObject().SetParent(&at.GetObject());
}

void TipsBubbleBase::ShowTips(Vector3 worldPosition) {
  Setup();
  // A fade left from the previous display would end in OnClose and hide the new bubble.
  fade.Kill();
  CalculateRange();
  timer = 0;
  isShowing = true;
  appearance.Restart();
  touchedAt = Input::GetPosition();
  if (animationPivot) animationPivot->SetLocalScale(1);
  Vector3 own = GetTransform().GetLocalPosition();
  own.x = 0;
  GetTransform().SetLocalPosition(own);
  GetTransform().SetLocalScale(1);
  Place(worldPosition);
  if (showAnim) showAnim->Play();
}

void TipsBubbleBase::ShowTipsBelow(const RectTransform& target) {
  constexpr float Inset = 12;  // the arrow points just inside the target
  Setup();
  CalculateRange();
  const Rect area = target.GetLocalRect();
  const auto toWorld = [&](float y) { return target.ToWorld({area.Center().x, y, 0}); };
  const Vector3 below = toWorld(area.y + Inset);
  // The panel's lower edge if it hangs below the target. For example, -300 - 80 - 50 = -430 is
  // under a container edge of -400, so the bubble is turned and shown above the target.
  const float lowest = container->ToLocal(below).y + contentOffset.y + content->GetLocalRect().y;
  isTurned = lowest < container->GetLocalRect().y;
  arrow->SetLocalEuler({0, 0, isTurned ? 180 : 0});
  ShowTips(isTurned ? toWorld(area.y + area.height - Inset) : below);
}

void TipsBubbleBase::Place(Vector3 worldPosition) {
  const Vector3 shift(FlipX ? -offset.x : offset.x, FlipY ? -offset.y : offset.y, 0);
  const Vector2 target(container->ToLocal(worldPosition + shift));
  const int along = layoutType == LayoutType::Horizontal ? 0 : 1;

  // On a narrow screen the panel may be longer than the container. `min` is then above `max`, and
  // the panel is centered.
  const float low = std::min(min, max), high = std::max(min, max);
  Vector2 arrowPoint = target;
  // With panel limits of -300 and 300 and an arrowOffset of 170, a target at 600 puts the arrow at
  // 470. If contentOffset is 0 along this axis, the panel is then limited to 300, and the two stay
  // 170 apart.
  arrowPoint[along] = std::clamp(target[along], low - arrowOffset, high + arrowOffset);
  Vector2 panelPoint = arrowPoint + contentOffset;
  if (isTurned) {
    // Mirrors the panel's center across the arrow. If the panel's origin is 80 below the arrow and
    // its center 50 below the origin, the new origin is 80 + 100 = 180 above, which puts the
    // center 130 above instead of 130 below.
    panelPoint.y = arrowPoint.y - contentOffset.y - 2 * content->GetLocalRect().Center().y;
  }
  panelPoint[along] = max < min ? 0 : std::clamp(panelPoint[along], min, max);

  const auto toWorld = [&](Vector2 point) { return container->ToWorld(Vector3(point, 0)); };
  if (animationPivot) animationPivot->SetPosition(toWorld(arrowPoint));
  arrow->SetPosition(toWorld(arrowPoint));
  content->SetPosition(toWorld(panelPoint));
}

void TipsBubbleBase::OnUpdate() {
  if (isShowing) CheckClose();
}

void TipsBubbleBase::CheckClose() {
  timer += Time::Delta();
  if (timer >= showTime) {
    AutoClose();
  } else if (IsTouchedOutside()) {
    OnClose();
  }
}

// The second tap of a double tap on what has opened the bubble does not count.
bool TipsBubbleBase::IsTouchedOutside() const {
  constexpr float FingerWidth = 0.05f;  // as a fraction of the screen's height
  if (!Input::WasPressed()) return false;
  const Canvas* canvas = GetComponentInParent<Canvas>();
  const Camera* camera = canvas ? canvas->GetCamera() : nullptr;
  if (!camera || IsOnScreenPoint(*content, camera, Input::GetPosition())) return false;
  const float way = glm::distance(Input::GetPosition(), touchedAt);
  // If the camera's image is 1080 pixels high, a touch more than 54 pixels from the opening
  // position counts at once. A nearer one counts only when the appearance has been noticed.
  return appearance.IsNoticed() || way > FingerWidth * camera->GetPixelSize().y;
}

void TipsBubbleBase::AutoClose() {
  // The bubble still counts as showing during the fade. Restarting the timer lets CheckClose test
  // for touches meanwhile, and a touch elsewhere then closes it immediately.
  timer = 0;
  if (fade) return;
  fade = Tween::Fade(*canvasGroup, 0, FadeOutTime).OnComplete([self = Ref(this)] {
    // The reference is empty if the bubble was destroyed during the fade.
    if (self) self->OnClose();
  });
}

void TipsBubbleBase::OnClose() {
  // For a bubble that is not showing, nothing is reset and no event is raised.
  if (!std::exchange(isShowing, false)) return;
  if (showAnim) showAnim->Kill();
  fade.Kill();
  core::DizozIvi::SetCanvasGroupActive(*canvasGroup, false);
  if (animationPivot) {
    Tween::KillAll(animationPivot->GetObject());
    animationPivot->SetLocalScale(1);
  }
  if (sourceParent && GetObject().GetParent() != sourceParent.Get()) {
    GetObject().SetParent(sourceParent.Get());
  }
  if (advancedLayoutElement) advancedLayoutElement->SetMaxWidth(recordMaxWidth);
  offset = recordOffset;
  onBubbleClose.Raise();
}

void TipsBubbleBase::OnDestroyed() {
  // Listeners also learn of the end when a bubble is destroyed while showing. After a normal
  // close, the flag is already false and the event is not repeated.
  if (std::exchange(isShowing, false)) onBubbleClose.Raise();
}

}  // namespace racer::ui
