/*
 * While its button is held, passes listeners a unit direction every frame.
 */
#include "athletes/capture/capture_touch.h"

namespace racer::athletes {

RACER_COMPONENT(CaptureTouch);

void CaptureTouch::OnUpdate() {
  // Indexed by the value of CaptureTouchType, so the order must match: Left is 2 and gives -X.
  constexpr std::array ways{engine::Vector3(0, 0, 1), engine::Vector3(0, 0, -1),
                            engine::Vector3(-1, 0, 0), engine::Vector3(1, 0, 0)};
  if (isButtonHeld) OnButtonHeld(ways.at(static_cast<std::size_t>(touchType)));
}

}  // namespace racer::athletes
