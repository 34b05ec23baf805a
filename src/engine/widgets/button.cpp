#include "engine/widgets/button.h"

#include "engine/ui/canvas_group.h"

namespace racer::engine {

RACER_COMPONENT(Button);
RACER_COMPONENT(Toggle);

bool Button::CanBePressed() const {
  return interactable && IsActiveAndEnabled() && CanvasGroup::IsInteractable(GetObject());
}

void Button::OnPointerDown(PointerEvent&) {
  if (CanBePressed()) SelectObject(&GetObject());
}

void Button::OnPointerClick(PointerEvent&) {
  if (CanBePressed()) click.Raise();
}

void Toggle::SetIsOnWithoutNotify(bool value) {
  isOn = value;
  if (mark) mark->SetActive(value);
}

void Toggle::SetIsOn(bool value) {
  if (isOn == value) return;
  SetIsOnWithoutNotify(value);
  changed.Raise(value);
}

void Toggle::OnPointerClick(PointerEvent&) {
  if (interactable && CanvasGroup::IsInteractable(GetObject())) SetIsOn(!isOn);
}

}  // namespace racer::engine
