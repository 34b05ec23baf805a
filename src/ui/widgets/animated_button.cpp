/*
 * Turns pointer events into clicks, repeated long clicks and the matching looks of a button. A
 * press shows the pressed look and starts the long click timer in OnUpdate, a release springs
 * back, and OnPointerClick decides whether the click counts. Drag events go to the ancestors, but
 * their positions are kept to tell a drag from a tap. The pause after a click is static, so one
 * button's click holds back all the others.
 */
#include "ui/widgets/animated_button.h"

#include "core/audio/audio_controller.h"
#include "engine/data/templates.h"
#include "engine/loop/time.h"
#include "engine/ui/appearance.h"
#include "ui/widgets/face.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(AnimatedButton);

namespace {

constexpr float Step = 1 / 15.0f;  // seconds of an animation step
constexpr float PressDepth = 0.1f, SpringBack = 0.12f;
// Indexed by the value of ClickSound, so both must keep the same order.
constexpr const char* ClickSounds[] = {nullptr, core::AudioConstant::SfxConfirm,
                                       core::AudioConstant::SfxBack};
constexpr float BlockTime = 0.3f, QuickBlockTime = 0.1f;
// A press counts as a drag if the finger is far from where it began to drag, or if its last
// movement was fast. These are the limits for both distances, in pixels and squared.
constexpr float FarDragSquared = 4000, FastDragSquared = 10;
constexpr float SteadySquared = 200;  // a long press ends if the finger drags further than this

float SquaredLength(Vector2 vector) { return glm::dot(vector, vector); }

// Plays the sound, unless the event plays another one or has no subscribers. The event may destroy
// its button.
void RaiseAudibly(const TemplateEvent<>& event, ClickSound clickSound) {
  if (event.calls.empty() && event.IsEmpty()) return;
  // A handler that plays its own sound raises the count, for example from 7 to 8, and the default
  // sound is then skipped. The sound was passed by value, so nothing here reads the button after
  // the event.
  const int soundsBefore = core::AudioController::GetShotCount();
  event.Raise();
  const char* const sound = ClickSounds[static_cast<int>(clickSound)];
  if (sound && core::AudioController::GetShotCount() == soundsBefore) {
    core::AudioController::PlayShotWithLoad(sound);
  }
}

}  // namespace

Transform& AnimatedButton::GetAnimated() const {
  return btnImage ? btnImage->GetTransform() : GetTransform();
}

Vector2 AnimatedButton::GetButtonSize() const {
  const RectTransform* rect = GetObject().GetRect();
  return rect ? rect->GetSize() : Vector2(0);
}

void AnimatedButton::OnCreated() {
  if (!btnImage) btnImage = GetComponent<Graphic>();
  if (btnImage) {
    if (const auto* image = dynamic_cast<Image*>(btnImage.Get())) normalSprite = image->GetSprite();
    // The tints take over the alpha of the image, so changing the tint does not change its
    // transparency.
    for (Color* color : {&normalColor, &pressColor, &disableColor}) color->a = btnImage->GetAlpha();
  }
  // Must follow the choice of btnImage, because GetAnimated depends on it.
  originScale = GetAnimated().GetLocalScale();
  // The object is taken to wear its face already, so ShowFace applies one only when it differs.
  wornFace = face;
}

void AnimatedButton::SetInteractable(bool value) {
  interactable = value;
  ShowIdle();
}

void AnimatedButton::SetFace(std::string value) {
  face = std::move(value);
  ShowFace();
}

void AnimatedButton::ShowFace() {
  // A button without a disableFace keeps its normal face when it is not interactable.
  const std::string& shown = interactable || disableFace.empty() ? face : disableFace;
  if (!btnImage || shown == wornFace) return;
  wornFace = shown;
  ApplyFace(btnImage->GetObject(), shown);
}

void AnimatedButton::SetTint(const Color& color) {
  if (colorTint && btnImage) btnImage->SetColor(color);
}

void AnimatedButton::SetSprite(const Ref<Sprite>& sprite) {
  if (auto* image = dynamic_cast<Image*>(btnImage.Get())) image->SetSprite(sprite);
}

void AnimatedButton::ShowIdle() {
  // A press tween that is still running would overwrite the scale set below.
  if (isButtonDown) EndAnimation();
  if (clickAnim) SetScale(originScale);
  if (spriteSwap && normalSprite && disableSprite) {
    SetSprite(interactable ? normalSprite : disableSprite);
  }
  SetTint(interactable ? normalColor : disableColor);
  ShowFace();
}

void AnimatedButton::ShowPressed() {
  if (spriteSwap && clickSprite) SetSprite(clickSprite);
  SetTint(pressColor);
  if (!clickAnim) return;
  btnSequence.Kill();
  // With an overshoot of 1 the button shrinks to 0.9 of its scale, and ShowReleased takes it to
  // 1.12 and back to 1. With 0.5 these are 0.95 and 1.06.
  btnSequence = ScaleTo(originScale * (1 - PressDepth * overshoot), Step)
                    .SetEase(Ease::InOutSine)
                    .SetUnscaled();
}

void AnimatedButton::ShowReleased() {
  SetTint(normalColor);
  if (spriteSwap && clickSprite) SetSprite(normalSprite);
  if (!clickAnim) return;
  btnSequence.Kill();
  const Vector3 high = originScale * (1 + SpringBack * overshoot);
  btnSequence = Sequence(*this)
                    .Append(ScaleTo(high, Step).SetEase(Ease::InSine))
                    .Append(ScaleTo(originScale, 2 * Step).SetEase(Ease::OutSine))
                    .SetUnscaled();
}

// Scales around the button's center, wherever its pivot is. Reads the position again if a layout
// has moved the button.
void AnimatedButton::SetScale(const Vector3& scale) {
  Transform& animated = GetAnimated();
  if (auto* rect = dynamic_cast<RectTransform*>(&animated)) {
    // A position other than the one set here last time means that something else moved the button,
    // so it becomes the new base. Otherwise the shifts would add up from frame to frame.
    if (rect->GetAnchoredPosition() != shownPlace) place = rect->GetAnchoredPosition();
    // If the center lies 40 units right of the pivot, shrinking from 1 to 0.9 moves the button 4
    // units to the right. At the original scale the shift is 0, so the button returns exactly to
    // its place.
    shownPlace = place + rect->GetLocalRect().Center() * Vector2(originScale - scale);
    rect->SetAnchoredPosition(shownPlace);
  }
  animated.SetLocalScale(scale);
}

Tween AnimatedButton::ScaleTo(const Vector3& scale, float seconds) {
  // Goes through SetScale in each step, because scaling the transform alone would not keep the
  // center in place.
  return Tween::To(
      *this, [this] { return GetAnimated().GetLocalScale(); },
      [this](const Vector3& value) { SetScale(value); }, scale, seconds);
}

void AnimatedButton::EndAnimation() {
  btnSequence.Kill();
  btnSequence = {};
}

void AnimatedButton::StopPressEffect() {
  // Tells OnPointerUp to skip ShowReleased. The next press or release clears it.
  isPressEffectOver = true;
  if (!interactable) return;
  SetTint(normalColor);
  if (spriteSwap && clickSprite) SetSprite(normalSprite);
  if (!clickAnim) return;
  EndAnimation();
  SetScale(originScale);
}

void AnimatedButton::SetLoadingMask(bool isShown) {
  if (clickLoading && loadingMask) loadingMask->SetActive(isShown);
}

void AnimatedButton::ResetLongClick() {
  longClickTime = 0;
  isLongClick = false;
}

void AnimatedButton::OnDisabled() {
  EndAnimation();
  ResetLongClick();
  isButtonDown = false;
}

void AnimatedButton::OnPointerDown(PointerEvent&) {
  // Clears the last movement too, since OnEndDrag leaves dragDelta as it is and WasDragged would
  // otherwise reject the next tap.
  dragDelta = beginDragPosition = currentDragPosition = Vector2(0);
  // Remembered from the press, so that a tap which begins during the pause is still rejected if
  // the finger lifts after it.
  isTooEarly = IsInputBlocked() && ignoresEarlyTaps;
  OnPointDown.Raise();
  if (!interactable) return;
  SelectObject(&GetObject());
  ShowPressed();
  ResetLongClick();
  isButtonDown = true;
  isPressEffectOver = false;
}

void AnimatedButton::OnPointerUp(PointerEvent&) {
  isButtonDown = false;
  OnPointUp.Raise();
  if (interactable && !isPressEffectOver) ShowReleased();
  isPressEffectOver = false;
}

void AnimatedButton::OnPointerExit(PointerEvent&) {
  ResetLongClick();
  isButtonDown = false;
}

bool AnimatedButton::WasDragged() const {
  // The limits are about 63 pixels for the whole drag and about 3 pixels for the last movement. A
  // slow drag of 60 pixels still counts as a click.
  return SquaredLength(currentDragPosition - beginDragPosition) > FarDragSquared ||
         SquaredLength(dragDelta) > FastDragSquared;
}

// Starts the pause without an owner, so that it continues if the click closes the screen.
void AnimatedButton::BlockInput(float seconds) {
  ignoresEarlyTaps = false;
  blockSeq = Sequence().AppendInterval(seconds).SetUnscaled();
}

void AnimatedButton::IgnoreEarlyTaps() {
  // BlockInput clears ignoresEarlyTaps, so the flag can only be set after it.
  BlockInput(Appearance::NoticeTime);
  ignoresEarlyTaps = true;
}

void AnimatedButton::OnPointerClick(PointerEvent&) {
  // The release after a long click also arrives as a click. It is swallowed here, and the next one
  // counts again.
  if (isLongClick) return ResetLongClick();
  // Each early tap starts the pause anew, and the check below then rejects the tap because input
  // is blocked.
  if (isTooEarly || (IsInputBlocked() && ignoresEarlyTaps)) IgnoreEarlyTaps();
  if (!interactable || IsInputBlocked() || IsShowingLoadingMask() || WasDragged()) return;
  // Must come before the event. If a handler calls IgnoreEarlyTaps, a later BlockInput would
  // replace its pause and clear its flag.
  BlockInput(quickClick ? QuickBlockTime : BlockTime);
  if (!IsActiveAndEnabled()) return;
  RaiseAudibly(onClick, clickSound);
}

void AnimatedButton::OnPotentialDrag(PointerEvent& event) {
  ForwardToAncestors(*this, &PotentialDragHandler::OnPotentialDrag, event);
}

void AnimatedButton::OnBeginDrag(PointerEvent& event) {
  ForwardToAncestors(*this, &BeginDragHandler::OnBeginDrag, event);
  beginDragPosition = currentDragPosition = event.position;
}

void AnimatedButton::OnDrag(PointerEvent& event) {
  dragDelta = event.delta;
  ForwardToAncestors(*this, &DragHandler::OnDrag, event);
  currentDragPosition = event.position;
  // A finger that scrolls the list does not press the button, even if it stays on it.
  const bool isSteady = SquaredLength(currentDragPosition - beginDragPosition) <= SteadySquared;
  // Clearing isButtonDown stops the timer in OnUpdate. The limit is about 14 pixels, and once long
  // clicks have begun, dragging no longer ends them.
  if (!isSteady && !isLongClick) isButtonDown = false;
}

void AnimatedButton::OnEndDrag(PointerEvent& event) {
  ForwardToAncestors(*this, &EndDragHandler::OnEndDrag, event);
  beginDragPosition = currentDragPosition = Vector2(0);
}

void AnimatedButton::OnScroll(PointerEvent& event) {
  ForwardToAncestors(*this, &ScrollHandler::OnScroll, event);
}

void AnimatedButton::OnUpdate() {
  if (!longClickable || !isButtonDown) return;
  // The first long click comes after 0.5 seconds and the next ones 0.08 seconds apart, each in the
  // first frame that finds the time reached.
  const float wait = isLongClick ? LongClickTriggerInterval : LongClickTriggerStart;
  if (longClickTime >= wait) {
    longClickTime = 0;
    RaiseLongClick();
  }
  longClickTime += Time::Delta();
}

// Repeated long clicks are silent.
void AnimatedButton::RaiseLongClick() {
  // The flag is set before the handlers run, and its old value tells the first long click, which
  // may sound, from the repeated ones.
  std::exchange(isLongClick, true) ? onLongClick.Raise() : RaiseAudibly(onLongClick, clickSound);
  if (longClickActionEffect) StopPressEffect();
}

}  // namespace racer::ui
