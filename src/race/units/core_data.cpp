#include "race/units/core_data.h"

#include "race/athlete/athlete_runner.h"

namespace racer::race {

bool AthleteCoreData::IsFinish(int unitId) const {
  const auto data = GetFullData(unitId).Data;
  return !data || data->ReachedFinish;
}

void AthleteCoreData::ClearData() {
  PlayerUnits.clear();
  CompetitionUnits.clear();
  // Returns the models to their pool before their parents are destroyed.
  for (const auto& [unitId, athlete] : Units) {
    if (athlete.Model) athlete.Model->ResetSoldier();
  }
  GameCoreData::ClearData();
}

bool InteractCoreData::IsFinish(int unitId) const {
  const auto data = GetFullData(unitId).Data;
  return !data || data->Status == response::Finish;
}

}  // namespace racer::race
