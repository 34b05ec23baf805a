/*
 * Draws the rows of the pass list: a tier with its free and paid rewards, or the extra reward.
 * Setup ties a row to a tier and has to come first, because Refresh and ShowReached use the stored
 * tier and pools. Setup and Refresh both finish in ShowReached, which puts the progress fills,
 * mask, badge and end line into their final state. PlayUnlockAnim and PlayEndAnim move some of the
 * same parts gradually.
 */
#include "progression/battle_pass/bp_tier_reward.h"

#include "core/dialog/tips_dialog.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"

namespace racer::progression {

using engine::Ease;
using engine::Tween;

RACER_COMPONENT(BpTierReward);
RACER_COMPONENT(BattlePassExtraRewardPanel);

namespace {

// The position in this array is also the index into rewardPools: 0 is free, 1 is paid.
constexpr BPType Tracks[] = {BPType::Normal, BPType::Advance};

}  // namespace

void BpTierReward::Setup(const BpViewModel& pass, const TierRewards& newTier,
                         const ItemClick& click) {
  // Only the address is kept, here and in the click handlers, so the tier must outlive its use by
  // the row.
  tier = &newTier;
  // If rectHeight is 200 and firstHeight 320, the first tier's content gets an offset of -120, and
  // other tiers get 0.
  const bool isFirst = tier->Level == 0;
  tierText->SetText(std::to_string(tier->Level));
  descObj->SetActive(isFirst);
  // Leaves room for the explanation in the first tier.
  content->SetOffsets({0, 0}, {0, isFirst ? rectHeight - firstHeight : 0});
  for (std::size_t track = 0; track < std::size(Tracks); ++track) {
    const BPType type = Tracks[track];
    const auto& rewards = type == BPType::Normal ? tier->FreeRewards : tier->PayRewards;
    auto& pool = rewardPools[track];
    if (!pool) pool.emplace(itemPre);
    const auto items =
        pool->InstantiateAll(static_cast<int>(rewards.size()),
                             type == BPType::Normal ? *tokenContainer : *normalContainer);
    for (std::size_t i = 0; i < items.size(); ++i) {
      items[i]->OnClickAction = [click, type, &newTier] { click(newTier, type); };
      items[i]->Setup(rewards[i], type, pass.GetStatus(type, newTier), pass.data->IsPaid());
    }
  }
  ShowReached(pass);
}

void BpTierReward::ShowReached(const BpViewModel& pass) {
  const bool isReached = pass.IsReached(tier->Level);
  for (const auto& fill : {activetTerBg, fillImage}) {
    // Stops a running unlock animation, which would otherwise overwrite the amounts set here, for
    // example after the row has been given another tier.
    Tween::KillAll(*fill);
    fill->SetFillAmount(isReached ? 1.0f : 0.0f);
  }
  const bool isReady = std::ranges::any_of(Tracks, [&](BPType type) {
    return pass.GetStatus(type, *tier) == economy::RewardStatus::CanClaim;
  });
  Tween::KillAll(*unlockMask);
  // The mask is also lifted from a tier that isn't reached but has a reward to claim.
  unlockMask->SetAlpha(isReached || isReady ? 0.0f : 1.0f);
  badge->SetStyle(isReached ? "buttonRound sun" : "buttonRound night");
  tierText->SetFace(isReached ? "sun" : "night");
  const bool isEnd = pass.IsLastReached(tier->Level);
  endObj->GetTransform().SetLocalScale({isEnd ? 1.0f : 0.0f, 1, 1});
  if (isEnd) ComeToFront();
}

// Draws this tier in front of the next tier, because the line below this tier overlaps both.
void BpTierReward::ComeToFront() { GetObject().SetSiblingIndex(std::numeric_limits<int>::max()); }

void BpTierReward::Refresh(const BpViewModel& pass) {
  for (std::size_t track = 0; track < std::size(Tracks); ++track) {
    for (auto* const item : rewardPools[track]->GetAllActivationItem()) {
      item->Refresh(pass.GetStatus(Tracks[track], *tier), pass.data->IsPaid());
    }
  }
  ShowReached(pass);
}

void BpTierReward::PlayUnlockAnim() {
  // The second fill starts 1/15 second late and ends at about 0.27, after UnlockTime (0.21), so
  // the next tier begins while this one is still finishing.
  constexpr float Seconds = 0.2f;
  activetTerBg->SetFillAmount(0);
  fillImage->SetFillAmount(0);
  unlockMask->SetAlpha(1);
  Tween::FillAmount(*activetTerBg, 1, Seconds).SetEase(Ease::Linear);
  Tween::FillAmount(*fillImage, 1, Seconds).SetEase(Ease::Linear).SetDelay(1 / 15.0f);
  Tween::Fade(*unlockMask, 0, Seconds);
}

void BpTierReward::PlayEndAnim(bool isShown, float seconds) {
  endObj->GetTransform().SetLocalScale({isShown ? 0.0f : 1.0f, 1, 1});
  Tween::ScaleX(*endObj, isShown ? 1.0f : 0.0f, seconds);
  if (isShown) ComeToFront();
}

void BattlePassExtraRewardPanel::RefreshView(const BpViewModel& pass) {
  data = pass.data;
  const auto& rewards = pass.config->ExtraRwd.Rewards;
  core::RewardData gift = rewards.empty() ? core::RewardData() : rewards.front();
  // Shows the total of all gifts waiting: 3 gifts of 50 appear as 150. With none waiting, the
  // factor is 1, so a single gift is previewed instead of a count of 0.
  gift.ItemCnt *= std::max(data->ExtraCnt, 1);
  aniItem->Setup(gift);
  const bool isReady = data->ExtraCnt > 0;
  // If all tiers are reached and the pass is paid, but no gift is waiting, neither the lock nor
  // the claim plate is shown.
  const bool isLocked = !isReady && (data->BpLv < pass.GetTierCount() || !data->IsPaid());
  claimPlate->SetActive(isReady);
  bgObj->SetActive(isLocked);
  lockObj->SetActive(isLocked);
}

// Reads the data stored by RefreshView, which must have run before. An extra claim belongs to no
// tier and passes 0 as the tier id.
void BattlePassExtraRewardPanel::OnClick() {
  if (data->ExtraCnt < 1) {
    return core::TipsDialog::ShowDialog(
        engine::Localise(data->IsPaid() ? "label_bp_bonus_tier" : "tip_bp_des_bonus_purchas"));
  }
  core::Context::Services<BattlePassManager>().ClaimRwd(data->Sid, 0,
                                                        pb::Bp_REWARD_CLAIM_TYPE_EXTRA);
}

}  // namespace racer::progression
