/*
 * Keeps a number within a range and shows it through the anchors of `fill` and `handle`. Each
 * change goes through SetValueWithoutNotify, which rounds, clamps and redraws; drags go through
 * SetValue, which also raises `changed` if the stored value differs.
 */
#include "engine/widgets/slider.h"

#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/screen_points.h"

namespace racer::engine {

RACER_COMPONENT(Slider);

void Slider::SetValueWithoutNotify(float newValue) {
  // Rounding comes first, so the limits win: with a maximum of 2.5, 2.6 becomes 3 and then 2.5.
  // The inner max keeps the clamp valid if the range is reversed.
  value = std::clamp(wholeNumbers ? std::round(newValue) : newValue, min, std::max(min, max));
  Show();
}

void Slider::SetValue(float newValue) {
  const float earlier = value;
  SetValueWithoutNotify(newValue);
  if (value != earlier) changed.Raise(value);
}

void Slider::SetRange(float newMin, float newMax) {
  min = newMin;
  max = newMax;
  SetValueWithoutNotify(value);
}

void Slider::Show() {
  const float fraction = GetFraction();
  if (fill) fill->SetAnchors({0, 0}, {fraction, 1});
  if (handle) handle->SetAnchors({fraction, 0.5f}, {fraction, 0.5f});
}

void Slider::OnDrag(PointerEvent& event) {
  if (!interactable || !CanvasGroup::IsInteractable(GetObject())) return;
  // The handle's anchors are fractions of its parent, so the pointer is measured there too. On a
  // track from -100 to 100, a pointer at 50 gives 0.75.
  const SceneObject* track = handle ? handle->GetObject().GetParent() : &GetObject();
  const RectTransform& rect = *track->GetRect();
  const Canvas* canvas = GetComponentInParent<Canvas>();
  const auto point = ScreenToLocal(rect, canvas ? canvas->GetCamera() : nullptr, event.position);
  const Rect area = rect.GetLocalRect();
  if (point && area.width > 0)
    SetValue(min + (max - min) * Clamp01((point->x - area.x) / area.width));
}

}  // namespace racer::engine
