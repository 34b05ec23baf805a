#pragma once

#include <functional>

#include "economy/resources/claim_reward_func_bar.h"
#include "economy/resources/reward_display_item.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/shape.h"
#include "progression/battle_pass/battle_pass_manager.h"

namespace racer::progression {

// One reward of a step of the pass. It glows when it can be claimed. The template is
// "pass/reward_item".
class BpRewardItem : public engine::Component {
 public:
  std::function<void()> OnClickAction;  // the player claims it

  void Setup(const core::RewardData& reward, BPType type, economy::RewardStatus status,
             bool isPassActive);
  // The same reward in another state; what was claimed meanwhile gets its tick.
  void Refresh(economy::RewardStatus status, bool isPassActive);
  void PlayClaimEffect();
  void OnClick();

 private:
  void ShowState();

  engine::Ref<economy::RewardDisplayItem> reward;
  engine::Ref<economy::ClaimRewardFuncBar> claimBar;
  engine::Ref<engine::Text> nameText;
  engine::Ref<engine::SceneObject> canClaimObj, claimPlate, lockObj;

  BPType type = BPType::Normal;
  economy::RewardStatus status = economy::RewardStatus::Locked;
  bool isPassActive = false;

  BOOST_DESCRIBE_CLASS(BpRewardItem, (Component), (OnClick), (),
                       (reward, claimBar, nameText, canClaimObj, claimPlate, lockObj))
};

}  // namespace racer::progression
