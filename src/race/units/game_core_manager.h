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

// Holds the parts of the current race: its units, its map and the mode's custom behavior.
class GameCoreManager : public engine::Singleton<GameCoreManager> {
 public:
  AthleteCoreData AthleteData;
  InteractCoreData InteractData;
  race::MapLoader MapLoader;
  GameCustomBehavior CustomBehavior;

  int GetTrackedUnit() const { return AthleteData.TrackedUnit; }
  // Moves the audio listener to the unit and publishes EventChangeFollow.
  void SetTrackedUnit(int unitId);
  bool IsPlayerUnit(int unitId) const { return AthleteData.PlayerUnits.contains(unitId); }
  // The scene object of an athlete or track object; null if there is none.
  UnitMono* FindUnitMono(int unitId) const;
  // The unit's model; null if the unit does not exist or has no model yet.
  AthleteRunner* FindAthlete(int unitId) const;
  InteractUnit* FindInteract(int unitId) const;

  // Loads map and units of the BattleRoom. Returns false if the map is missing, or if ClearData or
  // another call cancels the load.
  engine::Task<bool> LoadAsset();
  void ClearData();

 private:
  void LoadMap(std::function<void(bool)> complete);
  void CancelLoadTask();

  race::GameUnitCreator GameUnitCreator;
  std::optional<std::stop_source> cancelTokenSource;  // only set while a load runs
};

}  // namespace racer::race
