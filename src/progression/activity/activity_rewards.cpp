/*
 * Converts the server's reward rules and race results into the structs that screens use. Rules
 * keep the order of the message, which the reward track relies on when it compares positions with
 * the number of medals.
 */
#include "progression/activity/activity_rewards.h"

#include "ui/items/reward_data_ext.h"

namespace racer::progression {

RewardRule RewardRuleUtil::ToRewardRule(const pb::RewardRule& message) {
  return {message.level(), message.reqvalue(), ui::RewardDataExt::ToRewardData(message.changes())};
}

std::vector<RewardRule> RewardRuleUtil::ToRewardRule(
    const google::protobuf::RepeatedPtrField<pb::RewardRule>& messages) {
  std::vector<RewardRule> rules;
  for (const pb::RewardRule& message : messages) rules.push_back(ToRewardRule(message));
  return rules;
}

ActivityChange ActivityChangeUtil::ToActivityChange(const pb::ActivityChangeResp& message) {
  ActivityChange change{.ActivityId = message.activityid(), .NewRecord = message.newrecord()};
  // Only the keys are kept, as medal numbers. Old keys 1 and new keys 1, 2 mean that the race won
  // medal 2.
  for (const auto& star : message.oldstarstatus()) change.LastStarHashSet.insert(star.key());
  for (const auto& star : message.newstarstatus()) change.CurStarHashSet.insert(star.key());
  return change;
}

}  // namespace racer::progression
