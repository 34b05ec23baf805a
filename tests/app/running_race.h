/*
 * Gives tests short access to the race that is being shown: its pipeline, its current frame and
 * whether the player has finished.
 */
#pragma once

#include <algorithm>
#include <memory>

#include "race/flow/game_flow_manager.h"
#include "race/room/battle_room_manager.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"

namespace racer::app {

// The state of the race that the game shows.
inline std::shared_ptr<race::GamePipeline> GetRace() {
  return race::GameFlowManager::Instance().GamePipeline;
}
inline int GetFrame() {
  const auto race = race::AnimalsRunManager::Instance();
  // Also 0 when there is no race.
  return race ? race->GetFrameId() : 0;
}
inline bool HasArrived() {
  const auto& finishes = race::BattleRoomManager::Room().SingleFinishData;
  // False while no unit has finished, as the list is empty then.
  return std::ranges::any_of(finishes, [](const auto& finish) {
    return race::GameCoreManager::Instance().IsPlayerUnit(finish.second.entitynumber());
  });
}

}  // namespace racer::app
