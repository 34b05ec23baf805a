/*
 * Starts and tears down a race and resolves unit ids to their scene objects. LoadAsset clears the
 * previous race, starts loading map and units side by side, and then waits for both. ClearData
 * cancels a running load before it releases the map and the units, so the two must stay in that
 * order.
 */
#include "race/units/game_core_manager.h"

#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "core/services/context.h"
#include "engine/base/log.h"
#include "engine/task/completion.h"
#include "race/athlete/athlete_runner.h"
#include "race/room/battle_room_manager.h"
#include "race/stage/game_maps.h"
#include "race/units/interact_unit.h"

namespace racer::race {

void GameCoreManager::SetTrackedUnit(int unitId) {
  AthleteData.TrackedUnit = unitId;
  if (const auto mono = AthleteData.GetFullData(unitId).Mono) mono->SetPlayerListener();
  // Published even if the unit has no scene object.
  core::Bus().Publish(core::EventChangeFollow{unitId});
}

UnitMono* GameCoreManager::FindUnitMono(int unitId) const {
  // An athlete takes precedence if an object has the same id.
  UnitMono* const athlete = AthleteData.GetFullData(unitId).Mono.Get();
  return athlete ? athlete : InteractData.GetFullData(unitId).Mono.Get();
}

AthleteRunner* GameCoreManager::FindAthlete(int unitId) const {
  return AthleteData.GetFullData(unitId).Model.Get();
}

InteractUnit* GameCoreManager::FindInteract(int unitId) const {
  return InteractData.GetFullData(unitId).Model.Get();
}

engine::Task<bool> GameCoreManager::LoadAsset() {
  ClearData();
  cancelTokenSource.emplace();
  // The token keeps its stop state when CancelLoadTask drops the source, so the waits below still
  // notice the request.
  const std::stop_token token = cancelTokenSource->get_token();
  engine::Completion<bool> mapLoad;
  engine::Completion<> unitLoad;
  bool isLoaded = false;
  try {
    LoadMap([mapLoad](bool isThere) mutable { mapLoad.Set(isThere); });
    GameUnitCreator.CreateInMap(AthleteData, InteractData,
                                [unitLoad]() mutable { unitLoad.Set(); });
    isLoaded = co_await mapLoad.OrCanceled(token);
    // Without a map the race cannot start, so the units are not waited for.
    if (isLoaded) co_await unitLoad.OrCanceled(token);
  } catch (const engine::TaskCanceled&) {
    // The canceling call has already reset cancelTokenSource, and a newer load may have set its
    // own since. Resetting it here would make that load impossible to cancel.
    co_return false;
  }
  cancelTokenSource.reset();
  co_return isLoaded;
}

void GameCoreManager::LoadMap(std::function<void(bool)> complete) {
  auto* const maps = core::Context::FindService<GameMaps>();
  const MapData* map = maps ? maps->GetMapData(BattleRoomManager::Room().MapId) : nullptr;
  if (map) return MapLoader.LoadMap(*map, std::move(complete));
  engine::LogError(fmt::format("there is no race map {}", BattleRoomManager::Room().MapId));
  // LoadAsset waits for an answer, so a missing map has to report as well.
  complete(false);
}

void GameCoreManager::CancelLoadTask() {
  if (cancelTokenSource) cancelTokenSource->request_stop();
  cancelTokenSource.reset();
}

void GameCoreManager::ClearData() {
  CancelLoadTask();
  GameUnitCreator.Cancel();
  MapLoader.UnloadMap();
  AthleteData.ClearData();
  InteractData.ClearData();
  CustomBehavior.ClearData();
}

}  // namespace racer::race
