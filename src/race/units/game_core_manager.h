#pragma once

#include <optional>
#include <stop_token>

#include "engine/base/singleton.h"
#include "engine/task/task.h"
#include "race/stage/map_loader.h"
#include "race/units/core_data.h"
#include "race/units/game_custom_behavior.h"
#include "race/units/game_unit_creator.h"

namespace racer::race {

// Everything that a race is made of on the client: its units, its map and the mode's own behaviour.
class GameCoreManager : public engine::Singleton<GameCoreManager> {
 public:
  AthleteCoreData AthleteData;
  InteractCoreData InteractData;
  race::MapLoader MapLoader;
  GameCustomBehavior CustomBehavior;

  int GetTrackedUnit() const { return AthleteData.TrackedUnit; }
  // The player hears what is around that one. Publishes EventChangeFollow.
  void SetTrackedUnit(int unitId);
  bool IsPlayerUnit(int unitId) const { return AthleteData.PlayerUnits.contains(unitId); }
  // The scene object of an athlete or track object; null when there is none.
  UnitMono* FindUnitMono(int unitId) const;
  // Their models; null when there is none, or not yet.
  AthleteRunner* FindAthlete(int unitId) const;
  InteractUnit* FindInteract(int unitId) const;

  // Builds map and units of the room that the room store holds. False when it was cancelled by
  // ClearData or the next load.
  engine::Task<bool> LoadAsset();
  void ClearData();

 private:
  void LoadMap(std::function<void(bool)> complete);
  void CancelLoadTask();

  race::GameUnitCreator GameUnitCreator;
  std::optional<std::stop_source> cancelTokenSource;  // while a load runs
};

}  // namespace racer::race
