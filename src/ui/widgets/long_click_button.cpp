/*
 * Measures how long the pointer is down and raises the long click once per press.
 */
#include "ui/widgets/long_click_button.h"

#include "engine/data/templates.h"
#include "engine/loop/time.h"

namespace racer::ui {

RACER_COMPONENT(LongClickButton);

void LongClickButton::OnPointerDown(engine::PointerEvent& event) {
  isDown = true;
  engine::Button::OnPointerDown(event);
}

void LongClickButton::OnPointerUp(engine::PointerEvent& event) {
  isDown = false;
  // Only a press that became a long one raises the event. IsPressed is already false when the
  // listeners run.
  if (std::exchange(isPress, false)) exitLongClick.Raise();
  engine::Button::OnPointerUp(event);
  downTime = 0;
}

void LongClickButton::OnUpdate() {
  if (!isDown || isPress) return;
  downTime += engine::Time::Delta();
  if (downTime <= pressDurationTime) return;
  isPress = true;
  downTime = 0;
  onLongClick.Raise();
}

}  // namespace racer::ui
