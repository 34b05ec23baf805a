/*
 * Holds at most one current race and forwards the game's calls to its pipeline; without a race,
 * the forwarded calls do nothing. Init replaces the race and must come before GameStart, which
 * starts matchmaking, or ConnectServer, which joins a known room. GameRestoreControl keeps the
 * unfinished races beside it and resumes the latest.
 */
#include "race/flow/game_flow_manager.h"

#include "core/loading/platform_splash.h"
#include "engine/data/localisation.h"
#include "engine/task/waits.h"

namespace racer::race {

namespace {

// Keeps a disposed pipeline until the end of the frame, because one of its own functions may still
// be running.
engine::Task<> KeepAliveThisFrame(std::shared_ptr<const GamePipeline>) {
  co_await engine::EndOfFrame();
}

}  // namespace

void GameRestoreControl::Register(std::shared_ptr<IGameRestorePipeline> restore) {
  if (!IsCancellationPending()) restorePipelines.push_back(std::move(restore));
}

void GameRestoreControl::DoRestore() {
  if (const auto splash = core::PlatformSplash::Instance()) {
    splash->ShowNormalAutoLoading(engine::Localise("label_check_entry"), true);
  }
  // Moves the list away first, because Restore() starts a race, which clears restorePipelines.
  auto races = std::exchange(restorePipelines, {});
  if (races.empty()) return;
  const auto last = std::move(races.back());
  races.pop_back();
  last->Restore();
  // Put back only now, because the race's start has cleared the list. With A, B and C registered,
  // C is resumed while A and B remain.
  restorePipelines = std::move(races);
}

std::shared_ptr<GameData> GameFlowManager::GetGameData() const {
  return GamePipeline ? GamePipeline->GameData : nullptr;
}

IGameClient* GameFlowManager::GetGameClient() const {
  return GamePipeline ? GamePipeline->GameClient.get() : nullptr;
}

void GameFlowManager::OnUpdate() {
  // The local copy keeps the pipeline alive if its update ends the current race.
  if (const auto race = GamePipeline) race->OnUpdate();
}

bool GameFlowManager::ReceivedFinishResult() const {
  const auto data = GetGameData();
  return data && data->FinishResult;
}

void GameFlowManager::Init(std::shared_ptr<race::GamePipeline> pipeline,
                           std::shared_ptr<GameData> gameData) {
  // Dispose resets Restore, so the canceled matchmaking is held here and handed back afterwards.
  const auto canceledMatch = Restore.GetCanceledMatch();
  if (canceledMatch) canceledMatch->OnNextMatch();
  Dispose();
  Restore.OnMatchCanceled(canceledMatch);
  GamePipeline = pipeline;
  pipeline->Init(std::move(gameData));
}

void GameFlowManager::GameStart() {
  if (GamePipeline) GamePipeline->MatchStart();
}

void GameFlowManager::ConnectServer(std::shared_ptr<const RoomDetail> roomDetail) {
  if (GamePipeline) GamePipeline->Resume(std::move(roomDetail));
}

void GameFlowManager::QuitGame() {
  if (GamePipeline) GamePipeline->QuitGame();
}

void GameFlowManager::QuitToHome() {
  if (GamePipeline) GamePipeline->QuitToHome();
}

void GameFlowManager::ReceiveFinishResult(std::shared_ptr<FinishResult> finishResult) {
  if (GamePipeline) GamePipeline->ReceiveFinishResult(std::move(finishResult));
}

void GameFlowManager::Dispose() {
  if (const auto ending = GamePipeline) {
    engine::StartTask(KeepAliveThisFrame(ending));
    ending->Dispose();
    GamePipeline.reset();
  }
  // Runs even without a current race, and forgets the registered races and the canceled
  // matchmaking.
  Restore.Dispose();
}

}  // namespace racer::race
