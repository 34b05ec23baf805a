// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/flow/game_flow_manager.h"

namespace racer::race {

// Behaves as if there were no current race: the getters return null, and InProgress and
// ReceivedFinishResult return false. Init, Register and ReceiveFinishResult take shared pointers
// by value and release them on return, so nothing here keeps those objects alive. The other calls
// have no effect.
void GameRestoreControl::Register(std::shared_ptr<IGameRestorePipeline> restore) {}
void GameRestoreControl::DoRestore() {}
std::shared_ptr<GameData> GameFlowManager::GetGameData() const { return {}; }
IGameClient* GameFlowManager::GetGameClient() const { return {}; }
bool GameFlowManager::InProgress() const { return {}; }
bool GameFlowManager::ReceivedFinishResult() const { return {}; }
void GameFlowManager::Init(std::shared_ptr<race::GamePipeline> pipeline,
                           std::shared_ptr<GameData> gameData) {}
void GameFlowManager::GameStart() {}
void GameFlowManager::ConnectServer(std::shared_ptr<const RoomDetail> roomDetail) {}
void GameFlowManager::QuitGame() {}
void GameFlowManager::QuitToHome() {}
void GameFlowManager::ReceiveFinishResult(std::shared_ptr<FinishResult> finishResult) {}
void GameFlowManager::Dispose() {}

}  // namespace racer::race
