#pragma once

#include "engine/scene/rect_transform.h"
#include "engine/ui/pointer_events.h"

namespace racer::engine {

// An on-screen joystick. `handle` follows the finger up to the edge of the rectangle and returns on
// release.
class Joystick : public Component,
                 public PointerDownHandler,
                 public DragHandler,
                 public PointerUpHandler {
 public:
  Ref<RectTransform> handle;

  // x is positive to the right, y is positive upward. The length is at most 1.
  Vector2 GetValue() const { return value; }
  float GetHorizontal() const { return value.x; }
  float GetVertical() const { return value.y; }

  void OnPointerDown(PointerEvent& event) override { OnDrag(event); }
  void OnDrag(PointerEvent& event) override;
  void OnPointerUp(PointerEvent&) override { Set(Vector2(0)); }
  void OnDisabled() override { Set(Vector2(0)); }

 private:
  void Set(Vector2 newValue);

  Vector2 value{0};
  BOOST_DESCRIBE_CLASS(Joystick, (Component), (handle), (), ())
};

}  // namespace racer::engine
