/*
 * Turns pointer events into clicks and on/off states. Button and Toggle check on each event
 * whether input is allowed, and TapArea also drops a click whose press came too early. Toggle
 * stores its state, displays it through the virtual Show, which Switch extends with a sliding
 * handle, and raises `changed` last, so listeners see the new state.
 */
#include "engine/widgets/button.h"

#include "engine/data/templates.h"
#include "engine/ui/canvas_group.h"
#include "engine/widgets/slider.h"

namespace racer::engine {

RACER_COMPONENT(Button);
RACER_COMPONENT(TapArea);
RACER_COMPONENT(Toggle);
RACER_COMPONENT(Switch);

namespace {
constexpr float SlideTime = 0.25f;
}

bool Button::CanBePressed() const {
  return interactable && IsActiveAndEnabled() && CanvasGroup::IsInteractable(GetObject());
}

void Button::OnPointerDown(PointerEvent&) {
  if (CanBePressed()) SelectObject(&GetObject());
}

void Button::OnPointerClick(PointerEvent&) {
  if (CanBePressed()) click.Raise();
}

void TapArea::OnPointerDown(PointerEvent& event) {
  isMeant = appearance.IsNoticed();
  Button::OnPointerDown(event);
}

void TapArea::OnPointerClick(PointerEvent& event) {
  if (isMeant) Button::OnPointerClick(event);
}

void Toggle::Show(bool) {
  if (mark) mark->SetActive(isOn);
}

void Toggle::SetIsOnWithoutNotify(bool value) {
  isOn = value;
  Show(false);
}

void Toggle::SetIsOn(bool value) {
  // Setting the same value again neither restarts the animation nor raises `changed`.
  if (isOn == value) return;
  isOn = value;
  Show(true);
  changed.Raise(value);
}

void Toggle::OnPointerClick(PointerEvent&) {
  if (interactable && CanvasGroup::IsInteractable(GetObject())) SetIsOn(!isOn);
}

void Switch::Show(bool isMoving) {
  Toggle::Show(isMoving);
  // Stops a slide that is still running, since it would go on writing its own values over the new
  // position.
  slide.Kill();
  if (!slider) return;
  const float end = IsOn() ? slider->GetMax() : slider->GetMin();
  if (!isMoving) return slider->SetValueWithoutNotify(end);
  slide = Tween::To(
      *slider, [slider = slider] { return slider->GetValue(); },
      [slider = slider](float value) { slider->SetValueWithoutNotify(value); }, end, SlideTime);
}

}  // namespace racer::engine
