/*
 * Fills the reward track and animates the medals won since the player last looked. The panel gives
 * each item its position in the animation sequence, and the item turns that into a delay.
 */
#include "progression/activity/activity_reward_panel.h"

#include "economy/resources/res_anim_handler.h"
#include "engine/tween/tween.h"

namespace racer::progression {

using engine::Tween;

RACER_COMPONENT(ActivityRewardItem);
RACER_COMPONENT(ActivityRewardPanel);

void ActivityRewardItem::SetUp(const RewardRule& rule, const std::string& value, bool claimed,
                               int claimAnim) {
  constexpr float DelayDuration = 0.7f;  // seconds between two medals
  if (!rule.Rewards.empty()) reward->Setup(rule.Rewards.front());
  medalIcon->SetIcon(fmt::format("medal/{}", rule.Level));
  progress->SetText(value);
  const bool isNew = claimed && claimAnim > 0;
  // A new medal first looks unclaimed, and PlayClaimAnim later switches it to the claimed look.
  // Medals seen before get that look at once.
  claimedObj->SetAlpha(claimed && !isNew ? 1.0f : 0.0f);
  claimBg->SetEdge(claimed && !isNew ? claimedColor : defaultColor);
  if (!isNew) return;
  const float delay = static_cast<float>(claimAnim) * DelayDuration;
  engine::Sequence(*this).SetUnscaled().AppendInterval(delay).OnComplete(
      [this] { PlayClaimAnim(); });
  economy::ResAnimHandler::ShowAnimAfter(this, delay, {reward->GetRewardData()});
}

void ActivityRewardItem::PlayClaimAnim() {
  constexpr float AniDuration = 0.3f;
  Tween::Fade(*claimedObj, 1, AniDuration);
  claimBg->SetEdge(claimedColor);
}

void ActivityRewardPanel::SetUp(const std::vector<RewardRule>& rewards, int lastClaimed,
                                int claimed, const GetValue& getValue) {
  // The template sets the number of items. Surplus items are hidden, and surplus rewards aren't
  // shown.
  for (int i = 0; i < std::ssize(rewardList); ++i) {
    const bool isThere = i < std::ssize(rewards);
    rewardList[i]->GetObject().SetActive(isThere);
    if (!isThere) continue;
    // With lastClaimed 1 and claimed 3, the items get 0, 1, 2, 3 and so on. The second and third
    // animate after 0.7 and 1.4 seconds; the fourth isn't claimed, so its 3 has no effect.
    rewardList[i]->SetUp(rewards[i], getValue(rewards[i].ReqValue), i < claimed,
                         i - lastClaimed + 1);
  }
}

}  // namespace racer::progression
