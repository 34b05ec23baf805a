#pragma once

#include <memory>

#include "engine/base/singleton.h"
#include "race/flow/game_pipeline.h"

namespace racer::race {

// Resumes an unfinished race, for example after a restart.
class IGameRestorePipeline {
 public:
  virtual ~IGameRestorePipeline() = default;
  virtual void Restore() = 0;
};

class GameRestoreControl {
 public:
  // Called by the modes for each unfinished race that the server reports. The race is ignored if it
  // may come from canceled matchmaking.
  void Register(std::shared_ptr<IGameRestorePipeline> restore);
  void OnMatchCanceled(std::shared_ptr<CanceledMatch> search) { canceledMatch = std::move(search); }
  // The last canceled matchmaking; null once the player is in a room.
  const std::shared_ptr<CanceledMatch>& GetCanceledMatch() const { return canceledMatch; }
  // Whether the server may still be running the canceled matchmaking.
  bool IsCancellationPending() const { return canceledMatch && !canceledMatch->IsAcknowledged(); }
  bool CanRestore() const { return !restorePipelines.empty(); }
  // Resumes the race registered last. The other races stay registered, in case this race is already
  // over.
  void DoRestore();
  void Dispose() { *this = {}; }

 private:
  std::vector<std::shared_ptr<IGameRestorePipeline>> restorePipelines;
  std::shared_ptr<CanceledMatch> canceledMatch;
};

// Holds the current race:
//   GameFlowManager::Instance().Init(std::make_shared<PvpPipeline>(), pvpData);
//   GameFlowManager::Instance().GameStart();
class GameFlowManager : public engine::Singleton<GameFlowManager> {
 public:
  std::shared_ptr<race::GamePipeline> GamePipeline;
  GameRestoreControl Restore;

  // GetGameData and GetGameClient return null if there is no current race.
  std::shared_ptr<GameData> GetGameData() const;
  IGameClient* GetGameClient() const;
  bool InProgress() const { return GamePipeline && GamePipeline->InProgress(); }
  bool ReceivedFinishResult() const;

  void Init(std::shared_ptr<race::GamePipeline> pipeline, std::shared_ptr<GameData> gameData);
  void GameStart();
  // Joins a known room, without matchmaking.
  void ConnectServer(std::shared_ptr<const RoomDetail> roomDetail);
  void QuitGame();
  void QuitToHome();
  // Passes the result to the current race, which ignores results of other rooms.
  void ReceiveFinishResult(std::shared_ptr<FinishResult> finishResult);
  void Dispose();
  // Called once a frame, after the main socket's update.
  void OnUpdate();
};

// Leads the player back into an unfinished race of one mode.
template <class Pipeline, class Data>
class RestorePipeline : public IGameRestorePipeline {
 public:
  explicit RestorePipeline(std::shared_ptr<const RoomDetail> room) : room(std::move(room)) {}
  void Restore() override {
    auto& flow = GameFlowManager::Instance();
    const auto detail = room;  // Init may destroy this object
    flow.Init(std::make_shared<Pipeline>(), std::make_shared<Data>());
    flow.ConnectServer(detail);
  }

  // Called when the server reports an unfinished race. If the player is still waiting for
  // matchmaking, joins the race at once. Otherwise registers it, and the next launch resumes it.
  static void Offer(std::shared_ptr<const RoomDetail> room) {
    if (room->RoomId.empty()) return;  // no unfinished race
    auto& flow = GameFlowManager::Instance();
    const auto race = std::dynamic_pointer_cast<Pipeline>(flow.GamePipeline);
    if (race && race->IsMatching()) return race->MatchReq->OnMatchSuccess(std::move(room));
    flow.Restore.Register(std::make_shared<RestorePipeline>(std::move(room)));
  }

 private:
  const std::shared_ptr<const RoomDetail> room;
};

}  // namespace racer::race
