/*
 * Fades the warning image in and out, one second per blink, and starts a new sequence only if none
 * is active.
 */
#include "race/hud/game_ping_warning.h"

#include "engine/ui/graphic.h"

namespace racer::race {

using namespace engine;

RACER_COMPONENT(GamePingWarning);

void GamePingWarning::OnCreated() {
  HideWarning();
  core::Bus().Subscribe<core::EventPingWarning>(Bind<&GamePingWarning::ShowWarning>(this));
}

void GamePingWarning::HideWarning() {
  animSeq.Kill();
  warningImage->SetAlpha(0);
}

void GamePingWarning::ShowWarning(const core::EventPingWarning&) {
  loopCount = DefaultLoopCount;
  // During a blink, a new warning only lifts the count back to 3, so the image does not jump.
  if (!animSeq) PlayWarningAnim();
}

void GamePingWarning::PlayWarningAnim() {
  constexpr float FadeSeconds = 0.5f;
  animSeq = Sequence(*this);
  animSeq.Append(Tween::Fade(*warningImage, 1, FadeSeconds))
      .Append(Tween::Fade(*warningImage, 0, FadeSeconds))
      .AppendCallback([this] {
        // From 3, the count falls to 2, 1 and 0, which makes three blinks.
        if (--loopCount > 0) animSeq.Restart();
      });
}

}  // namespace racer::race
