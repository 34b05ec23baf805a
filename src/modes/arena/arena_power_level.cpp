/*
 * Reduces a lineup to its total power, then shows that total with the icon for its average.
 */
#include "modes/arena/arena_power_level.h"

#include "core/services/context.h"
#include "core/settings/game_config.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "roster/athletes/athlete.h"

namespace racer::modes {

RACER_COMPONENT(ArenaPowerLevel);

void ArenaPowerLevel::Setup(const std::vector<std::int32_t>& athleteIds) {
  ArenaUtil::Athletes owned;
  for (const std::int32_t id : athleteIds) {
    if (const auto athlete = core::Context::Services<roster::Athlete>().Find(id))
      owned.push_back(athlete);
  }
  Setup(owned);
}

void ArenaPowerLevel::Setup(std::int32_t totalPower) {
  const auto* grade = ArenaUtil::GetAvgPowerAssetPath(ArenaUtil::CalAvgPower(totalPower));
  if (!grade) return;
  powerBg->SetIcon(grade->AvgIcon);
  // The grade comes from the average, but the number is the total. Integer division drops the
  // hundredths: 12399 appears as 123.
  powerNum->SetText(std::to_string(totalPower / core::GameConfig::INT_HUNDRED));
}

}  // namespace racer::modes
