// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/flow/game_pipeline.h"

#include "race/engine/flow/match_loading.h"

namespace racer::race {

// Answers connection events and race steps with empty bodies, so no call here leads from one step
// to the next. Init and ReceiveFinishResult release the shared pointers they are given. The
// constructor and destructor are defined here, where match_loading.h is included as well as the
// class's own header.
GamePipeline::GamePipeline() {}
GamePipeline::~GamePipeline() {}
void GamePipeline::OnConnected() {}
void GamePipeline::OnClosed(int code) {}
void GamePipeline::OnError(const std::string& message) {}
void GamePipeline::OnReceiveEvent(const std::string& eventName, const std::string& bytes) {}
void GamePipeline::Init(std::shared_ptr<race::GameData> gameData) {}
void GamePipeline::Dispose() {}
void GamePipeline::LoadGameAd() {}
void GamePipeline::LoadHomeScene() {}
void GamePipeline::LoadGameAudio() {}
void GamePipeline::MatchStart() {}
void GamePipeline::ConnectServer() {}
void GamePipeline::DisconnectServer() {}
void GamePipeline::ReceiveFinishResult(std::shared_ptr<FinishResult> finishResult) {}
void GamePipeline::ShowResultView() {}
void GamePipeline::QuitGame() {}
void GamePipeline::QuitToHome() {}
void GamePipeline::CancelToReLaunch() {}

}  // namespace racer::race
