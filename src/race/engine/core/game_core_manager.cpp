// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/core/game_core_manager.h"

namespace racer::race {

// Reports each load as failed: LoadAsset completes with false, FindUnitMono returns null, and the
// other two calls change nothing.
void GameCoreManager::SetTrackedUnit(int unitId) {}
UnitMono* GameCoreManager::FindUnitMono(int unitId) const { return {}; }
engine::Task<bool> GameCoreManager::LoadAsset() { co_return false; }
void GameCoreManager::ClearData() {}

}  // namespace racer::race
