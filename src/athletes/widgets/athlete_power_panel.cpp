/*
 * Turns an athlete's combat power into a displayed number and grade, and either sets them at once
 * or animates from the previous values. ShowAthlete chooses between the two, and both paths leave
 * the shown power in oldPower as the start of the next count. The grade's previous value is kept
 * by ShowAthlete itself.
 */
#include "athletes/widgets/athlete_power_panel.h"

#include "athletes/widgets/item_power.h"
#include "core/items/reward_data.h"
#include "core/services/context.h"
#include "engine/effects/particle_system.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/athlete_utils.h"

namespace racer::athletes {

using engine::Ease;
using engine::Tween;

RACER_COMPONENT(AthletePowerPanel);

// A combat power of 12345 is displayed as 123. With a bonus of 1000 ten-thousandths, 123 * 1000 /
// 10000 adds 12, which gives 135. The product is made in 64 bits, because it can exceed 32 bits
// before the division.
std::int32_t AthletePowerPanel::GetPower(int style) const {
  const auto athlete = core::Context::Services<roster::Athlete>().Find(athleteId);
  const std::int32_t power = athlete ? athlete->BasicInfo.CombatPower / 100 : 0;
  if (style != GoldWhistle) return power;
  return power +
         static_cast<std::int32_t>(
             std::int64_t{GetItemPower(static_cast<std::int32_t>(core::ResType::ItemGoldWhistle))} *
             power / 10000);
}

void AthletePowerPanel::ShowAthlete(std::int32_t id, int style, bool immediately,
                                    float animTimeScale, bool complete) {
  const auto athlete = core::Context::Services<roster::Athlete>().Find(id);
  if (!athlete) return;
  athleteId = id;
  const std::int32_t powerLv = athlete->BasicInfo.PowerLv;
  upAnim.Complete(true);
  // Counting only makes sense from a value of the same athlete. The first athlete and a different
  // one are therefore set at once.
  if (lastAthlete == id && !immediately && upAnimation) {
    UpAnim(GetPower(style), powerLv, style, animTimeScale, complete);
  } else {
    ChangeImmediately(GetPower(style), powerLv, style);
  }
  // Updated last, because UpAnim compares the new grade with the old one.
  lastAthlete = id;
  lastPowerLv = powerLv;
}

void AthletePowerPanel::ChangeImmediately(std::int32_t power, std::int32_t powerLv, int style) {
  powerLvIcon->SetIcon(roster::AthleteUtils::GetPowerLvIcon(powerLv));
  SetBgStyle(style);
  // An animation with `complete` false leaves the panel enlarged.
  powerPanel->SetLocalScale(1);
  powerText->SetText(std::to_string(power));
  oldPower = power;
}

// `speed` must be above 0, because it divides the durations: at 2, the count takes 0.1 instead of
// 0.2 seconds. The turn of the grade icon keeps its own pace.
void AthletePowerPanel::UpAnim(std::int32_t power, std::int32_t powerLv, int style, float speed,
                               bool complete) {
  constexpr float Large = 1.2f, Turn = 0.12f;
  upAnim = engine::Sequence(*this);
  if (power != oldPower) {
    upAnim.AppendInterval(0.1f / speed)
        .Append(Tween::Scale(*powerPanel, Large, 0.2f / speed))
        .Join(Tween::Run(*this, oldPower, power, 0.2f / speed, [this](std::int32_t value) {
          powerText->SetText(std::to_string(value));
        }));
  }
  upAnim.AppendCallback([this, style] { SetBgStyle(style); });
  if (powerLv != lastPowerLv) {
    upAnim.Append(Tween::ScaleX(*powerLvIcon, 0, Turn))
        .AppendCallback([this, powerLv] {
          // The icon is swapped while its width is 0, so it seems to turn over.
          powerLvIcon->SetIcon(roster::AthleteUtils::GetPowerLvIcon(powerLv));
        })
        .AppendInterval(Turn)
        .Append(Tween::ScaleX(*powerLvIcon, Large, Turn))
        .Append(Tween::ScaleX(*powerLvIcon, 1, Turn));
  }
  if (complete) upAnim.Append(Tween::Scale(*powerPanel, 1, Turn).SetEase(Ease::InQuart));
  // Set to the target right away, not when the count ends.
  oldPower = power;
}

void AthletePowerPanel::SetBgStyle(int style) {
  numBg->SetActive(style == GoldWhistle);
  // Throws if the template has no color for this style.
  powerText->SetColor(powerColor.at(style));
}

void AthletePowerPanel::PlayLevelUp() { levelUpEffect->Restart(); }

}  // namespace racer::athletes
