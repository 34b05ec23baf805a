/*
 * Ends a trail at once, or detaches it from its parent and destroys it after delayDuration
 * seconds.
 */
#include "race/effects/trail_effect.h"

#include "core/settings/timer.h"

namespace racer::race {

RACER_COMPONENT(TrailEffect);

void TrailEffect::Recycle() {
  // A repeated call must not schedule a second destruction.
  if (std::exchange(isEnding, true)) return;
  if (!delayRecycle) return RecycleImmediately();
  GetObject().SetParent(nullptr);
  core::Timer::Schedule(
      delayDuration, [this] { RecycleImmediately(); }, *this);
}

}  // namespace racer::race
