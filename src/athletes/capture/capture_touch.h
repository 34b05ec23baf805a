#pragma once

#include "engine/base/delegate.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/pointer_events.h"

namespace racer::athletes {

enum class CaptureTouchType { Forward = 0, Backward = 1, Left = 2, Right = 3 };
BOOST_DESCRIBE_ENUM(CaptureTouchType, Forward, Backward, Left, Right)

// A button of a pad that steers a claw while it is held:
//   forward->OnButtonHeld += [this](engine::Vector3 way) { capture3D->OnJoystickTouch(way); };
class CaptureTouch : public engine::Component,
                     public engine::PointerDownHandler,
                     public engine::PointerUpHandler {
 public:
  engine::Event<engine::Vector3> OnButtonHeld;  // every frame, with the direction

  void OnPointerDown(engine::PointerEvent&) override { isButtonHeld = true; }
  void OnPointerUp(engine::PointerEvent&) override { isButtonHeld = false; }
  void OnDisabled() override { isButtonHeld = false; }
  void OnUpdate() override;

 private:
  CaptureTouchType touchType = CaptureTouchType::Forward;
  bool isButtonHeld = false;

  BOOST_DESCRIBE_CLASS(CaptureTouch, (Component), (), (), (touchType))
};

}  // namespace racer::athletes
