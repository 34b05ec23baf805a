/*
 * Decides from the breath left to the tracked athlete whether to whistle.
 */
#include "app/race_breath.h"

#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"

namespace racer::app {

bool ShouldWhistle(bool isWhistling) {
  const auto race = race::AnimalsRunManager::Instance();
  if (!race || !race->IsRunning()) return false;
  const int unitId = race::GameCoreManager::Instance().GetTrackedUnit();
  for (const auto& entry : race->GetUnitStateMap()) {
    const response::ProgressState& breath = entry.value().hpprogressstate();
    if (entry.key() != unitId || breath.progressmaxvalue() <= 0) continue;
    const double left = breath.progressvalue() / breath.progressmaxvalue();
    // Two limits prevent rapid switching: whistling starts above 55% of the breath and goes on
    // until only 8% is left.
    return left > (isWhistling ? 0.08 : 0.55);
  }
  return false;
}

}  // namespace racer::app
