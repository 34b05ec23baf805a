/*
 * Shows the tiers of a pass as a scrolling list with one additional row at the end. Setup and
 * SetupAnimated both go through Fill, which stores the view model that the list's callbacks then
 * read. During the level-up animation, viewModel.lv trails data->BpLv, and isAnimating makes
 * Refresh keep the lower value. The animation ends either in PlayLevelUp or, if it was cut short,
 * in OnEnabled; both clear the flag and call onLevelUpDone. A click on a reward passes a claim to
 * the manager and leaves the rows alone until Refresh redraws them.
 */
#include "progression/battle_pass/battle_pass_reward_panel.h"

#include "core/kits/dizoz_ivi.h"
#include "core/services/context.h"
#include "economy/resources/image_loader.h"

namespace racer::progression {

using economy::RewardStatus;
using engine::Bind;
using engine::Ease;
using engine::Tween;

RACER_COMPONENT(BattlePassRewardPanel);

namespace {

BattlePassManager& GetManager() { return core::Context::Services<BattlePassManager>(); }

}  // namespace

// The view model has to be stored before SetCountAt, because the callbacks take the tier count and
// the config from it. With 30 tiers the list gets 31 items: 0 to 29 are tiers and 30 is the extra
// row.
void BattlePassRewardPanel::Fill(const BpViewModel& pass, int row, float place, float point) {
  viewModel = pass;
  list->pickTemplate = Bind<&BattlePassRewardPanel::PickTemplate>(this);
  list->getLength = Bind<&BattlePassRewardPanel::GetLength>(this);
  list->bind = Bind<&BattlePassRewardPanel::ShowRow>(this);
  list->SetCountAt(viewModel.GetTierCount() + 1, row, place, point);
  // Created once, because a later Fill would take the button's momentary height as its base and
  // start a second endless tween on it.
  if (!buttonMoveTween) {
    buttonMoveTween = Tween::AnchoredMoveY(*jumpBody, jumpBody->GetAnchoredPosition().y + 20, 1)
                          .SetLoops(engine::Endless, engine::LoopType::BackAndForth);
  }
}

void BattlePassRewardPanel::Setup(const BpViewModel& pass) {
  const int last = pass.GetTierCount() - 1;
  // BpLv counts the tiers reached, so as an index it points to the first tier not yet reached.
  // With 30 tiers, 8 gives row 8, and 30 is clamped to 29. The pass needs at least one tier, or
  // the bounds of clamp would cross.
  const int row = std::clamp(pass.data->BpLv, 0, last);
  Fill(pass, row, row > 0 && row < last ? 0.6f : 0, 0);
  OnScroll();
}

// displayedLv is the index of the last tier already shown as reached. With displayedLv 3 and BpLv
// 8, lv starts at 4 and tiers 4 to 7 are animated.
void BattlePassRewardPanel::SetupAnimated(const BpViewModel& pass, std::int32_t displayedLv,
                                          float delay, std::function<void()> onDone) {
  isAnimating = true;
  onLevelUpDone = std::move(onDone);
  BpViewModel displayed = pass;
  displayed.lv = displayedLv + 1;
  // If the player had not reached any tier, displayedLv is -1.
  Fill(displayed, std::max(displayedLv, 0), 0.5f, 0.5f);
  OnScroll();
  const int last = std::min(viewModel.GetTierCount(), viewModel.data->BpLv) - 1;
  StartTask(*this, PlayLevelUp(displayedLv + 1, last, delay));
}

// Skips the rest of the animation, which stopped when another dialog hid this one.
void BattlePassRewardPanel::OnEnabled() {
  // Clearing the flag here makes later calls return at once, so onLevelUpDone runs a single time
  // for each animation.
  if (!std::exchange(isAnimating, false)) return;
  viewModel.lv = viewModel.data->BpLv;
  Setup(viewModel);
  onLevelUpDone();
}

// Returns null if the list has no row for the item, or if the row is the extra one, so callers
// test the result.
BpTierReward* BattlePassRewardPanel::FindTier(int item) const {
  const engine::SceneObject* const row = list->FindRow(item);
  return row ? row->GetComponent<BpTierReward>() : nullptr;
}

// Tiers that are off the screen are unlocked without an animation.
engine::Task<> BattlePassRewardPanel::PlayLevelUp(int first, int last, float delay) {
  constexpr float EndTime = 7 / 15.0f;
  co_await engine::Seconds(delay + 0.3f);
  if (auto* const from = FindTier(first - 1)) from->PlayEndAnim(false, EndTime);
  co_await engine::Seconds(EndTime);
  // The scroll lasts as long as all the unlocks and is linear, to keep step with them: four tiers
  // take 4 * 0.21 = 0.84 seconds.
  const float seconds = static_cast<float>(last - first + 1) * BpTierReward::UnlockTime;
  list->ScrollTo(last, seconds, 0.5f, 0.5f).SetEase(Ease::Linear);
  for (int item = first; item <= last; ++item) {
    // Raised before the row is looked up, so that a row bound during the scroll already shows this
    // tier as reached.
    viewModel.lv = item + 1;
    if (auto* const tier = FindTier(item)) tier->PlayUnlockAnim();
    co_await engine::Seconds(BpTierReward::UnlockTime);
  }
  if (auto* const end = FindTier(last)) end->PlayEndAnim(true, 0.2f);
  co_await engine::Seconds(0.2);
  // Cleared before onLevelUpDone, so that from then on Refresh accepts the level it is given.
  isAnimating = false;
  viewModel.lv = viewModel.data->BpLv;
  Refresh(viewModel);
  onLevelUpDone();
}

void BattlePassRewardPanel::Refresh(const BpViewModel& pass) {
  // Saved before the assignment overwrites it. If an update comes while lv is 6 and BpLv is 8, the
  // last two tiers stay dark until their turn.
  const std::int32_t shownLv = viewModel.lv;
  viewModel = pass;
  if (isAnimating) viewModel.lv = shownLv;
  for (const auto& row : list->GetRows()) {
    if (auto* const tier = row.object->GetComponent<BpTierReward>()) tier->Refresh(viewModel);
    if (auto* const extra = row.object->GetComponent<BattlePassExtraRewardPanel>()) {
      extra->RefreshView(viewModel);
    }
  }
  OnScroll();
}

// Measures the template instead of a row, so it also works for items that have no row yet.
float BattlePassRewardPanel::GetLength(int item) {
  const engine::SceneObject& source = *list->templates.at(PickTemplate(item));
  const auto* const tier = source.GetComponent<BpTierReward>();
  return tier ? tier->CalHeight(viewModel.config->BpLvCfg[item]) : source.GetRect()->GetHeight();
}

void BattlePassRewardPanel::ShowRow(engine::SceneObject& row, int item) {
  if (item >= viewModel.GetTierCount()) {
    return row.Require<BattlePassExtraRewardPanel>().RefreshView(viewModel);
  }
  row.Require<BpTierReward>().Setup(
      viewModel, viewModel.config->BpLvCfg[item],
      [this](const TierRewards& tier, BPType type) { OnItemClick(tier, type); });
}

void BattlePassRewardPanel::OnItemClick(const TierRewards& tier, BPType type) {
  GetManager().ClaimRwd(
      viewModel.data->Sid, tier.Id,
      type == BPType::Normal ? pb::BP_REWARD_CLAIM_TYPE_NORMAL : pb::BP_REWARD_CLAIM_TYPE_ADVANCE);
}

// Points the jump button to the next unclaimed top reward below the visible rows.
void BattlePassRewardPanel::OnScroll() {
  if (!viewModel.config) return;
  const auto& tiers = viewModel.config->BpLvCfg;
  const auto& great = viewModel.config->JumpRwdCfg;
  // Ids count from 1 and items from 0. If item 6 is the last visible one, its id is 7, and the
  // search accepts ids from 8. The first match in config order wins, so JumpRwdCfg must be
  // ascending for it to be the nearest.
  const auto next = std::ranges::find_if(great, [&](std::int32_t id) {
    return id > list->GetLastVisible() + 1 && id <= std::ssize(tiers) &&
           GetManager().GetBpRewardStatus(viewModel.data->Sid, BPType::Advance, id) !=
               RewardStatus::Claimed;
  });
  core::DizozIvi::SetCanvasGroupActive(*jumpButton, next != great.end());
  // Stores the new target and skips the icon if the target is unchanged, since this runs on each
  // scroll.
  if (next == great.end() || std::exchange(currentIndex, *next - 1) == *next - 1) return;
  const auto& rewards = tiers[currentIndex].PayRewards;
  if (!rewards.empty()) {
    economy::ImageLoader::SetResIconSprite(*arrowButtonImage, rewards.front().ItemId);
  }
}

void BattlePassRewardPanel::OnJumpClick() { list->ScrollTo(currentIndex, 0.55f, 0.5f, 0.5f); }

}  // namespace racer::progression
