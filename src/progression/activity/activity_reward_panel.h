#pragma once

#include <functional>
#include <string>
#include <vector>

#include "economy/resources/reward_display_item.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/shape.h"
#include "progression/activity/activity_rewards.h"

namespace racer::progression {

// A medal on the reward track. If it was won since the player last looked, it plays its claim
// animation. Template: events/reward_step.
class ActivityRewardItem : public engine::Component {
 public:
  // `claimAnim` is the position of the claim animation in the sequence, from 1. Below 1, none
  // plays.
  void SetUp(const RewardRule& rule, const std::string& value, bool claimed, int claimAnim);
  void ShowBubbleTip() { reward->ShowBubbleTip(); }

 private:
  void PlayClaimAnim();

  engine::Ref<engine::Icon> medalIcon;
  engine::Ref<engine::Shape> claimBg;
  engine::Ref<engine::CanvasGroup> claimedObj;
  engine::Ref<economy::RewardDisplayItem> reward;
  engine::Ref<engine::Text> progress;
  std::string defaultColor, claimedColor;  // of the medal's edge, before and after the claim

  BOOST_DESCRIBE_CLASS(ActivityRewardItem, (Component), (ShowBubbleTip), (),
                       (medalIcon, claimBg, claimedObj, reward, progress, defaultColor,
                        claimedColor))
};

// The reward track of an activity, with its medals. Template: events/reward_track.
class ActivityRewardPanel : public engine::Component {
 public:
  using GetValue = std::function<std::string(std::int32_t reqValue)>;

  // `lastClaimed` is the number of medals when the player last looked, `claimed` the number now.
  void SetUp(const std::vector<RewardRule>& rewards, int lastClaimed, int claimed,
             const GetValue& getValue);

 private:
  std::vector<engine::Ref<ActivityRewardItem>> rewardList;

  BOOST_DESCRIBE_CLASS(ActivityRewardPanel, (Component), (), (), (rewardList))
};

}  // namespace racer::progression
