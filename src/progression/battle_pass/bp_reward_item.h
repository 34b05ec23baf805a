#pragma once

#include <functional>

#include "economy/resources/claim_reward_func_bar.h"
#include "economy/resources/reward_display_item.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/shape.h"
#include "progression/battle_pass/battle_pass_manager.h"

namespace racer::progression {

// A reward in a tier of the pass. Glows if it can be claimed. Template: pass/reward_item.
class BpRewardItem : public engine::Component {
 public:
  std::function<void()> OnClickAction;  // claims the reward

  void Setup(const core::RewardData& reward, BPType type, economy::RewardStatus status,
             bool isPassActive);
  // Shows the same reward in a new state, and animates it if it was claimed or unlocked.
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
