/*
 * Turns the object by the time passed since the last update.
 */
#include "ui/widgets/rotate_animation.h"

#include "engine/data/templates.h"
#include "engine/loop/time.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(RotateAnimation);

void RotateAnimation::OnFirstFrame() {
  // The axis is read once, so later tilts do not change it.
  pos = rotateType == RotateType::Up ? GetTransform().GetUp() : GetTransform().GetForward();
  lastTime = Time::SinceStart();
}

void RotateAnimation::OnUpdate() {
  if (isCancled) return;
  const double now = Time::SinceStart();
  // At speed -75, 0.02 seconds turn it by -1.5 degrees.
  GetTransform().Rotate(pos * static_cast<float>((now - lastTime) * speed));
  lastTime = now;
}

}  // namespace racer::ui
