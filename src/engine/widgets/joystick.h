#pragma once

#include "engine/scene/rect_transform.h"
#include "engine/ui/pointer_events.h"

namespace racer::engine {

// A stick under the thumb. `handle` follows the finger, up to the rim of the own rectangle, and
// returns when it is let go.
class Joystick : public Component,
                 public PointerDownHandler,
                 public DragHandler,
                 public PointerUpHandler {
 public:
  Ref<RectTransform> handle;

  // From -1 to 1 on both axes, to the right and up; together never longer than 1.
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
