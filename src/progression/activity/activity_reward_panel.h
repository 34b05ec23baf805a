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

// A medal on the track. One that was won since the player looked last is claimed before his eyes.
// The template is "events/reward_step".
class ActivityRewardItem : public engine::Component {
 public:
  // The number tells when it plays, in steps; below 1: not at all.
  void SetUp(const RewardRule& rule, const std::string& value, bool claimed, int claimAnim);
  void ShowBubbleTip() { reward->ShowBubbleTip(); }

 private:
  void PlayClaimAnim();

  engine::Ref<engine::Icon> medalIcon;
  engine::Ref<engine::Shape> claimBg;
  engine::Ref<engine::CanvasGroup> claimedObj;
  engine::Ref<economy::RewardDisplayItem> reward;
  engine::Ref<engine::Text> progress;
  std::string defaultColor, claimedColor;  // of the medal's edge

  BOOST_DESCRIBE_CLASS(ActivityRewardItem, (Component), (ShowBubbleTip), (),
                       (medalIcon, claimBg, claimedObj, reward, progress, defaultColor,
                        claimedColor))
};

// The medals of an activity along their track. The template is "events/reward_track".
class ActivityRewardPanel : public engine::Component {
 public:
  using GetValue = std::function<std::string(std::int32_t reqValue)>;

  // How many were claimed when the player looked last, and how many are now.
  void SetUp(const std::vector<RewardRule>& rewards, int lastClaimed, int claimed,
             const GetValue& getValue);

 private:
  std::vector<engine::Ref<ActivityRewardItem>> rewardList;

  BOOST_DESCRIBE_CLASS(ActivityRewardPanel, (Component), (), (), (rewardList))
};

}  // namespace racer::progression
