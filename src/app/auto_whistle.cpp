/*
 * Judges from the tracked athlete's breath and the track under it whether a simulated player holds
 * the whistle. Both public functions look up the state anew and store nothing, so the caller must
 * remember whether it is whistling.
 */
#include "app/auto_whistle.h"

#include "race/stage/path_creator.h"
#include "race/track/path_export_data.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"

namespace racer::app {

namespace {

bool IsInCurve(const response::UnitState& state) {
  const auto& map = race::GameCoreManager::Instance().MapLoader.GetMapEntity();
  // Without a map or path the athlete counts as outside curves, so breath alone decides.
  if (!map || !map->PathEntity) return false;
  const auto& stretch = map->PathEntity->pathCreator->GetPath()
                            .GetPointExtraAtDistance(static_cast<float>(state.distanceall()),
                                                     race::EndOfPathInstruction::Stop)
                            .extraData;
  return race::CheckPointSegmentType(stretch.Slope, stretch.TurnRadius) ==
         race::PathSegmentType::Curve;
}

// The tracked athlete's state; null if there is no race.
const response::UnitState* FindOwnState() {
  const auto race = race::AnimalsRunManager::Instance();
  if (!race || !race->IsRunning()) return nullptr;
  const response::UnitState* state = race::FindUnitState(
      race->GetUnitStateMap(), race::GameCoreManager::Instance().GetTrackedUnit());
  // A maximum of 0 is treated like no race, which keeps GetBreath from dividing by zero.
  return state && state->hpprogressstate().progressmaxvalue() > 0 ? state : nullptr;
}

double GetBreath(const response::UnitState& state) {
  return state.hpprogressstate().progressvalue() / state.hpprogressstate().progressmaxvalue();
}

constexpr double EnoughBreath = 0.35;  // to begin whistling; 1 is full breath

}  // namespace

bool ShouldWhistle(bool isWhistling) {
  const response::UnitState* state = FindOwnState();
  // Two limits keep the whistle from flickering: at a breath of 0.2 a whistle goes on, but a new
  // one has to wait for more than 0.35.
  return state && GetBreath(*state) > (isWhistling ? 0.08 : EnoughBreath) && !IsInCurve(*state);
}

bool ShouldWhistleCarelessly() {
  const response::UnitState* state = FindOwnState();
  // A negative arrow type keeps the whistle on at any breath, even in curves.
  return state && (state->hpprogressstate().arrowtype() < 0 || GetBreath(*state) > EnoughBreath);
}

}  // namespace racer::app
