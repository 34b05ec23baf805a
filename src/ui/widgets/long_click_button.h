#pragma once

#include "engine/widgets/button.h"

namespace racer::ui {

// An engine Button with a long press that does not repeat, and an event when the press ends.
class LongClickButton : public engine::Button {
 public:
  float pressDurationTime = 0.3f;
  engine::TemplateEvent<> onLongClick, exitLongClick;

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
