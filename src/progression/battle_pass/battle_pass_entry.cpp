/*
 * Draws the season pass button in the lobby from two sources. At rest, ShowState reads the level
 * progress from the player's record; while points count up, OnOnUpdateTween works it out from the
 * running amount and the tier list. Both end in ShowProgress. Pass updates and language changes
 * trigger a redraw.
 */
#include "progression/battle_pass/battle_pass_entry.h"

#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "progression/unlock/unlock_check.h"

namespace racer::progression {

using core::AudioController;
using economy::RewardStatus;
using engine::Bind;

RACER_COMPONENT(BattlePassEntry);

namespace {

BattlePassManager& GetManager() { return core::Context::Services<BattlePassManager>(); }

bool IsOpen() {
  return GetManager().GetNowBp()->Sid > 0 && UnlockCheck::ModelUnlock(net::ModuleType::BattlePass);
}

// Whether any tier that this many points complete has a reward to claim.
bool HasClaimable(const LocalBP& pass, const std::vector<TierRewards>& tiers, std::int32_t points) {
  // The record may already list a tier as claimable while the count is still below it. A tier at
  // 300 points is ignored at 250, so the mark waits for the bar.
  return std::ranges::any_of(tiers, [&](const TierRewards& tier) {
    return tier.UnlockAllExp <= points &&
           (pass.GetStatus(BPType::Normal, tier.Id) == RewardStatus::CanClaim ||
            pass.GetStatus(BPType::Advance, tier.Id) == RewardStatus::CanClaim);
  });
}

}  // namespace

void BattlePassEntry::OnCreated() {
  ResourceUIUpdater::Setup(core::ResType::BpExp);
  engine::Localisation::Instance().Changed += Bind<&BattlePassEntry::ShowState>(this);
  core::Bus().Subscribe(Bind<&BattlePassEntry::OnPass>(this));
  Refresh();
}

void BattlePassEntry::Refresh() {
  const bool isOpen = IsOpen();
  // Despite its name, locksObj is the part shown while the pass is open; lockIcon is its opposite.
  locksObj->SetActive(isOpen);
  lockIcon->SetActive(!isOpen);
  ShowState();
}

void BattlePassEntry::ShowState() {
  const LocalBP& pass = *GetManager().GetNowBp();
  const BattlePassConfig* const season = GetManager().GetConfig();
  bpNameText->SetText(season ? engine::Localise(season->TitleKey) : std::string());
  // While points count up, the bar belongs to OnOnUpdateTween. The exception is a count above the
  // record's points, which counting up can't bring into line.
  if (IsSettled() || GetCount() > pass.BpProg) {
    ShowProgress(pass.BpLvProg, pass.BpLvMaxProg, GetManager().HasCanClaimedReward(pass.Sid));
  }
}

void BattlePassEntry::ShowProgress(std::int32_t progress, std::int32_t max, bool isClaimable) {
  wrappedSlider->progressText->SetText(fmt::format("{}/{}", progress, max));
  wrappedSlider->SetValue(max > 0 ? static_cast<float>(progress) / static_cast<float>(max) : 0);
  claimableStatus->SetActive(isClaimable && IsOpen());
}

// Shows the progress tier by tier while the points are counting up.
void BattlePassEntry::OnOnUpdateTween(std::int64_t value) {
  const BattlePassConfig* const season = GetManager().GetConfig();
  if (!season || season->BpLvCfg.empty()) return;
  const LocalBP& pass = *GetManager().GetNowBp();
  const auto& tiers = season->BpLvCfg;
  const auto amount = static_cast<std::int32_t>(value);
  // Finds the first tier not yet reached, which relies on the list being in ascending order of
  // UnlockAllExp. With a tier at 300 that needs 100, an amount of 250 shows 100 + 250 - 300 = 50,
  // as 50/100.
  const auto tier =
      std::ranges::find_if(tiers, [&](const TierRewards& t) { return amount < t.UnlockAllExp; });
  if (tier != tiers.end()) {
    return ShowProgress(std::max(0, tier->Exp + amount - tier->UnlockAllExp), tier->Exp,
                        HasClaimable(pass, tiers, amount));
  }
  const TierRewards& last = tiers.back();
  // Past the last tier, each further step earns an extra reward. With the last tier at 1000 and a
  // step of 100, an amount of 1250 makes 2 gifts and shows 50/100.
  const std::int32_t step = pass.BpLvMaxProg;
  const std::int32_t gifts = step > 0 ? (amount - last.UnlockAllExp) / step : 0;
  ShowProgress(
      step > 0 ? (amount - last.UnlockAllExp) % step : amount, step,
      HasClaimable(pass, tiers, amount) || gifts >= pass.BpLv - last.Level - pass.ExtraCnt);
}

void BattlePassEntry::OnUpdateTweenFinish() {
  ShowState();
  ResourceUIUpdater::OnUpdateTweenFinish();
}

void BattlePassEntry::OnClick() {
  // The sound doesn't end the click: MayEnter decides, and ShowPass handles a season without
  // configuration.
  if (!IsOpen()) AudioController::PlayShotWithLoad(core::AudioConstant::SfxFail);
  if (UnlockCheck::MayEnter(net::ModuleType::BattlePass)) GetManager().ShowPass();
}

}  // namespace racer::progression
