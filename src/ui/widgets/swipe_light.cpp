/*
 * Moves the highlight in an endless loop while it is enabled.
 */
#include "ui/widgets/swipe_light.h"

#include "engine/data/templates.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(SwipeLight);

void SwipeLight::OnEnabled() {
  constexpr float Way = 1000, Seconds = 1.5f;
  sequence.Kill();
  sequence = Tween::LocalMoveX(*this, originPos.x + Way, Seconds).SetLoops(Endless);
}

void SwipeLight::OnDisabled() {
  sequence.Kill();
  // The tween starts from the current position, so the next sweep needs the original one.
  GetTransform().SetLocalPosition(originPos);
}

}  // namespace racer::ui
