/*
 * Turns the unit state of each frame into calls on the widgets over an athlete's head.
 * UpdateTraitToast shows the trait tip at once but hides it with a delay, which it counts in
 * curFrame. UpdatePlayerSlider keeps no state: it works out the skill bar, the power rating and
 * the counts anew from each state, and only for the player's own unit.
 */
#include "race/units/unit_tips.h"

#include "athletes/traits/athlete_trait_tip.h"
#include "core/items/reward_data.h"
#include "race/units/game_core_manager.h"
#include "race/units/head_widgets.h"
#include "race/units/unit_types.h"

namespace racer::race {

namespace {

constexpr int emptyFrame = -1, remainFrame = 10;

// For a state of type Skill, flag 1 is SkillEnter. The id must also be of the main type Trait, so
// other skills do not raise the toast. An empty list gives false.
bool HasActiveTrait(const response::UnitState& unitState) {
  const auto& states = unitState.skillbuffstate();
  return std::ranges::any_of(states, [](const response::SkillAndBuffState& state) {
    const core::RewardData item{state.skillid()};
    return state.statetype() == static_cast<int>(EffectStateType::Skill) &&
           state.stateflag() == 1 && item.GetMainType() == core::ResMainType::Trait;
  });
}

}  // namespace

// Bridges short gaps so that the tip does not flicker. An active trait sets curFrame to 1, and ten
// calls without one raise it to 11. The eleventh finds 11 > 10, hides the tip and sets -1. A trait
// that returns before that puts the count back to 1 without calling ShowTrait again. The delay
// counts calls, not seconds.
void UnitTips::UpdateTraitToast(const response::UnitState& unitState, AthleteUnitMono& mono) {
  if (HasActiveTrait(unitState)) {
    if (curFrame == emptyFrame) mono.GetTraitTip().ShowTrait();
    curFrame = 1;
  } else if (curFrame > remainFrame) {
    mono.GetTraitTip().HideTrait();
    curFrame = emptyFrame;
  } else if (curFrame != emptyFrame) {
    ++curFrame;
  }
}

void UnitTips::UpdatePlayerSlider(const response::UnitState& unitState, AthleteUnitMono& mono) {
  const GameCoreManager& core = GameCoreManager::Instance();
  if (!core.IsPlayerUnit(mono.UnitId)) return;
  const response::NaturalDurationInfo& skill = unitState.naturalskilldurationstate();
  AthleteSkillSliderTip& slider = mono.GetSkillSliderTip();
  // A finished athlete loses the bar even if its last state still has skill time left.
  if (skill.skillduration() < 1 || core.AthleteData.IsFinish(mono.UnitId)) {
    slider.HidePlayerSlider();
    if (mono.ShowRacePower) mono.GetPowerTip().ShowPowerAnim();
  } else {
    // Without a total duration the bar is full.
    const float whole = static_cast<float>(std::max(skill.skillallduration(), 1));
    // A duration of 3 out of 4 gives 0.75. With a total of 0, whole is 1, so 3 / 1 is cut to 1.
    // The lower bound of 1 also prevents a division by zero.
    slider.ShowPlayerSlider(std::min(1.0f, static_cast<float>(skill.skillduration()) / whole));
    mono.GetPowerTip().HidePower(false);
  }
  // Limits the counts, because the slider adds them, which could overflow.
  const auto count = [](int value) { return std::clamp(value, -1, 1'000'000); };
  // A remaining count of -1 is passed as 0 and one of 2 as 3, while the buff count goes in
  // unchanged. At the limits the sum is 2,000,001, which fits an int. The call is also made when
  // the bar was just hidden.
  slider.SetTimeDown(count(skill.remainingcnt()) + 1, count(skill.buffremainingcnt()));
}

}  // namespace racer::race
