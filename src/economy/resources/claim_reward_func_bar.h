#pragma once

#include "economy/resources/reward_status.h"
#include "engine/scene/scene_object.h"

namespace racer::engine {
class CanvasGroup;
class Image;
}  // namespace racer::engine

namespace racer::economy {

// The overlay on a step of a reward track: a lock, or a check mark once claimed.
class ClaimRewardFuncBar : public engine::Component {
 public:
  void Setup(RewardStatus status);
  void SetLock(bool isLocked);
  // Animates the check mark when the player claims the reward.
  void ClaimRewards();

 private:
  engine::Ref<engine::CanvasGroup> lockGroup;  // may be missing
  engine::Ref<engine::CanvasGroup> claimedMask;
  engine::Ref<engine::Image> claimedMark;

  BOOST_DESCRIBE_CLASS(ClaimRewardFuncBar, (Component), (), (),
                       (lockGroup, claimedMask, claimedMark))
};

}  // namespace racer::economy
