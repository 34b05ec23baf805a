#include "app/auto_whistle.h"

#include "race/stage/path_creator.h"
#include "race/track/path_export_data.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"

namespace racer::app {

namespace {

bool IsInCurve(const response::UnitState& state) {
  const auto& map = race::GameCoreManager::Instance().MapLoader.GetMapEntity();
  if (!map || !map->PathEntity) return false;
  const auto& stretch = map->PathEntity->pathCreator->GetPath()
                            .GetPointExtraAtDistance(static_cast<float>(state.distanceall()),
                                                     race::EndOfPathInstruction::Stop)
                            .extraData;
  return race::CheckPointSegmentType(stretch.Slope, stretch.TurnRadius) ==
         race::PathSegmentType::Curve;
}

}  // namespace

bool ShouldWhistle(bool isWhistling) {
  const auto race = race::AnimalsRunManager::Instance();
  if (!race || !race->IsRunning()) return false;
  const int unitId = race::GameCoreManager::Instance().GetTrackedUnit();
  for (const auto& entry : race->GetUnitStateMap()) {
    const response::ProgressState& breath = entry.value().hpprogressstate();
    if (entry.key() != unitId || breath.progressmaxvalue() <= 0) continue;
    const double left = breath.progressvalue() / breath.progressmaxvalue();
    return left > (isWhistling ? 0.08 : 0.35) && !IsInCurve(entry.value());
  }
  return false;
}

}  // namespace racer::app
