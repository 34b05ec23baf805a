/*
 * Shows whether a reward is claimed, either at once through Setup or animated through
 * ClaimRewards.
 */
#include "economy/resources/claim_reward_func_bar.h"

#include "core/kits/dizoz_ivi.h"
#include "engine/tween/tween.h"
#include "engine/ui/image.h"

namespace racer::economy {

using engine::Tween;

RACER_COMPONENT(ClaimRewardFuncBar);

void ClaimRewardFuncBar::Setup(RewardStatus status) {
  // Mask and mark share one value, so they appear and vanish together.
  const float shown = status == RewardStatus::Claimed ? 1.0f : 0.0f;
  claimedMask->SetAlpha(shown);
  claimedMark->SetFillAmount(shown);
}

void ClaimRewardFuncBar::SetLock(bool isLocked) {
  if (lockGroup) core::DizozIvi::SetCanvasGroupActive(*lockGroup, isLocked);
}

void ClaimRewardFuncBar::ClaimRewards() {
  constexpr float Seconds = 0.3f;
  // Ends in the same state that Setup gives a claimed reward.
  Tween::Fade(*claimedMask, 1, Seconds);
  Tween::FillAmount(*claimedMark, 1, Seconds);
}

}  // namespace racer::economy
