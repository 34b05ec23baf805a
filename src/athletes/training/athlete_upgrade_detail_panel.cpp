/*
 * Compares an athlete's current star with the next one and shows the chance of reaching it.
 * SetData() must come before UpdateRate(), because it sets the points needed and the model against
 * which partners are measured. UpdateRate() sets the final chance at once, while the number and
 * the bar move to it in a short animation.
 */
#include "athletes/training/athlete_upgrade_detail_panel.h"

#include "core/services/context.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/athlete_utils.h"
#include "roster/athletes/training_rules.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::athletes {

using roster::AthleteUtils;

RACER_COMPONENT(AthleteUpgradeDetailPanel);

void AthleteUpgradeDetailPanel::SetData(const roster::AthleteBasicInfo& info) {
  basicInfo = info;
  RequirePoints = AthleteUtils::GetStarCostPoints(info.ModelId, info.Star);
}

void AthleteUpgradeDetailPanel::SetView() {
  const net::AthleteStarCfg* low = AthleteUtils::GetStarCfg(basicInfo.Star);
  const net::AthleteStarCfg* high = AthleteUtils::GetStarCfg(basicInfo.Star + 1);
  // Without a next star there is nothing to compare, and the texts keep their content.
  if (!low || !high) return;
  const auto showStar = [](const net::AthleteStarCfg& star, engine::Text& stars, engine::Text& gain,
                           engine::Text& skill) {
    stars.SetText(AthleteUtils::GetStars(star.Star));
    // Integer division drops the rest: 1250 becomes "+12".
    gain.SetText(fmt::format("+{}", star.StatsGainValue / 100));
    skill.SetText(fmt::format("Lv.{}", star.NatureSkillLv));
  };
  showStar(*low, *lowStarArray, *lowStatsGain, *lowSkillLv);
  showStar(*high, *highStarArray, *highStatsGain, *highSkillLv);

  const auto showPower = [](std::int32_t power, engine::Text& text, engine::Icon& grade) {
    text.SetText(std::to_string(power / 100));
    // The grade is looked up with the full value; only the text is divided by 100.
    const net::PowerLvRangeCfg* range = AthleteUtils::GetPowerLvRangeCfg(power);
    grade.SetIcon(range ? range->Icon : std::string());
  };
  std::int32_t power = basicInfo.CombatPower;
  showPower(power, *lowPower, *lowLv);
  // The current star's row holds the gains of the step to the next. A power of 12000 with gains of
  // 300 and 500 becomes 12800, shown as 128.
  for (const auto& [stat, gain] : low->UpStarChangeStats) power += gain;
  showPower(power, *highPower, *highLv);
}

std::int32_t AthleteUpgradeDetailPanel::GetPoints(const roster::AthleteInfo& partner) const {
  return AthleteUtils::GetStarPointsAvailable(partner.BasicInfo.Star,
                                              partner.BasicInfo.ModelId == basicInfo.ModelId);
}

void AthleteUpgradeDetailPanel::UpdateRate(const std::vector<std::int32_t>& athleteIds) {
  std::int64_t points = 0;
  for (const std::int32_t id : athleteIds) {
    // Partners that have left the roster add no points.
    if (const auto partner = core::Context::Services<roster::Athlete>().Find(id)) {
      points += GetPoints(*partner);
    }
  }
  Rate = roster::GetStarRate(points, RequirePoints);
  InHighRate = !rateColors.empty() && Rate >= rateColors.back().RateStart;
  rateAnimTween.Kill();
  // Draws the current value even if no animation follows, so the color and bar are also right when
  // the chance has not changed.
  ShowRate(shownRate);
  if (shownRate == Rate) return;
  // Starts from the visible value. If a run from 20 to 60 is interrupted at 45 by a new chance of
  // 80, it goes on from 45 without a jump.
  rateAnimTween =
      engine::Tween::Run(*this, shownRate, Rate, 0.2f, [this](int rate) { ShowRate(rate); });
}

void AthleteUpgradeDetailPanel::ShowRate(int rate) {
  shownRate = rate;
  const std::string text = fmt::format("{}%", rate);
  rateText->SetText(text);
  rateShadowText->SetText(text);
  const UpgradeRateColor& look = GetLook(rate);
  rateText->SetColor(look.Color);
  rateBar->SetValue(static_cast<float>(rate) * 0.01f);
  dynamic_cast<engine::Shape&>(*rateBar->fillImage).SetStyle("bar " + look.Face);
}

const UpgradeRateColor& AthleteUpgradeDetailPanel::GetLook(int rate) const {
  // Searches from the highest band down. With bands from 0, 50 and 80, a chance of 65 gets the one
  // from 50. A chance below all bands gets the first, so the list must not be empty.
  const auto band = std::find_if(rateColors.rbegin(), rateColors.rend(),
                                 [&](const auto& look) { return look.RateStart <= rate; });
  return band == rateColors.rend() ? rateColors.at(0) : *band;
}

}  // namespace racer::athletes
