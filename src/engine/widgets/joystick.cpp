/*
 * Turns the finger's position into a direction, measured from the centre in halves of the width,
 * and moves the handle to match.
 */
#include "engine/widgets/joystick.h"

#include "engine/data/templates.h"
#include "engine/ui/canvas.h"
#include "engine/ui/screen_points.h"

namespace racer::engine {

RACER_COMPONENT(Joystick);

void Joystick::OnDrag(PointerEvent& event) {
  const Canvas* canvas = GetComponentInParent<Canvas>();
  const auto point =
      ScreenToLocal(GetRect(), canvas ? canvas->GetCamera() : nullptr, event.position);
  const Rect area = GetRect().GetLocalRect();
  if (!point || area.width <= 0) return;
  const Vector2 way = (*point - area.Center()) / (area.width / 2);
  // Shortens only what is longer than 1: (3, 4) becomes (0.6, 0.8), while (0.3, 0.4) stays.
  Set(way / std::max(glm::length(way), 1.0f));
}

void Joystick::Set(Vector2 newValue) {
  value = newValue;
  if (handle) handle->SetAnchoredPosition(value * (GetRect().GetWidth() / 2));
}

}  // namespace racer::engine
