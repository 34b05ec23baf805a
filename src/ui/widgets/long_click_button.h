#pragma once

#include "engine/widgets/button.h"

namespace racer::ui {

// The plain button with one long press at a time, and a word when it ends.
class LongClickButton : public engine::Button {
 public:
  float pressDurationTime = 0.3f;
  engine::AuthoredEvent<> onLongClick, exitLongClick;

  bool IsPressed() const { return isPress; }

  void OnPointerDown(engine::PointerEvent& event) override;
  void OnPointerUp(engine::PointerEvent& event) override;
  void OnUpdate() override;

 private:
  bool isDown = false, isPress = false;
  float downTime = 0;

  BOOST_DESCRIBE_CLASS(LongClickButton, (engine::Button),
                       (pressDurationTime, onLongClick, exitLongClick), (), ())
};

}  // namespace racer::ui
