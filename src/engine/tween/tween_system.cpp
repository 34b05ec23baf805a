#include "engine/tween/tween_system.h"

#include "engine/loop/time.h"

namespace racer::engine {

RACER_SYSTEM(TweenSystem, Phase::Tweens);

void TweenSystem::OnPhase(Phase) {
  // Only advances the tweens that exist now. Tweens that are added by callbacks start in the next
  // frame.
  for (std::size_t i = 0, count = tweens.size(); i < count; ++i) {
    TweenNode& tween = *tweens[i];
    if (tween.IsPart() || !tween.IsAlive()) continue;
    tween.Advance(tween.isUnscaled ? Time::UnscaledDelta() : Time::Delta());
  }
  RemoveEnded();
}

void TweenSystem::RemoveEnded() {
  std::erase_if(tweens, [](const std::shared_ptr<TweenNode>& tween) {
    if (tween->IsPart()) return true;
    if (tween->IsAlive()) return false;
    // Frees the callbacks, because they often hold handles to the tween, which would keep it in
    // memory forever.
    tween->Release();
    return true;
  });
}

void TweenSystem::OnStop() {
  for (const auto& tween : tweens) {
    if (!tween->IsPart()) tween->End(true);
  }
  RemoveEnded();
}

}  // namespace racer::engine
