#pragma once

#include <functional>

#include "engine/task/load_ticket.h"
#include "race/units/core_data.h"

namespace racer::race {

// Creates the athletes and track objects of the current BattleRoom.
class GameUnitCreator : public engine::Tracked {
 public:
  // Calls `complete` when all units have their models, possibly more than once.
  void CreateInMap(AthleteCoreData& athleteCore, InteractCoreData& interactCore,
                   std::function<void()> complete);
  // Models that are still loading are returned to their pool.
  void Cancel() { ++creations; }

 private:
  void CreateAnimalInRoom(engine::LoadTicket ticket);
  void CreateAnimUnit(const response::AthleteInfo& info, bool showPower);
  void OnAnimalCreated(const response::AthleteInfo& info, AthleteRunner& model);
  void CreateInteractInRoom();
  void CreateInteractUnit(const response::SpecialObject& object);
  bool CheckCreateComplete() const;
  void TriggerComplete() const;

  AthleteCoreData* athleteCoreData = nullptr;
  InteractCoreData* interactCoreData = nullptr;
  std::function<void()> onCreateComplete;
  std::uint32_t creations = 0;
};

}  // namespace racer::race
