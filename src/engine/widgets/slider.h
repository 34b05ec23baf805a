#pragma once

#include "engine/data/template_event.h"
#include "engine/scene/rect_transform.h"
#include "engine/ui/pointer_events.h"

namespace racer::engine {

// A value on a line, from left to right, that players can drag. `fill` is stretched up to the value
// and `handle` is placed at it, each within its parent. Both are optional.
class Slider : public Component, public PointerDownHandler, public DragHandler {
 public:
  bool interactable = true;
  bool wholeNumbers = false;
  TemplateEvent<float> changed;
  Ref<RectTransform> fill, handle;

  float GetValue() const { return value; }
  void SetValue(float newValue);
  void SetValueWithoutNotify(float newValue);
  float GetMin() const { return min; }
  float GetMax() const { return max; }
  void SetRange(float newMin, float newMax);
  // Position within the range, from 0 to 1.
  float GetFraction() const { return max > min ? (value - min) / (max - min) : 0; }

  void OnCreated() override { Show(); }
  void OnPointerDown(PointerEvent& event) override { OnDrag(event); }
  void OnDrag(PointerEvent& event) override;

 private:
  void Show();

  float min = 0, max = 1, value = 0;
  BOOST_DESCRIBE_CLASS(Slider, (Component), (interactable, wholeNumbers, changed, fill, handle), (),
                       (min, max, value))
};

}  // namespace racer::engine
