#pragma once

#include <memory>

#include "engine/base/singleton.h"
#include "net/push/sent_requests.h"
#include "race/flow/game_pipeline.h"

namespace racer::race {

// Goes on with a race that an earlier run of the game left unfinished.
class IGameRestorePipeline {
 public:
  virtual ~IGameRestorePipeline() = default;
  virtual void Restore() = 0;
};

// A search that the player has given up. The server is told so again when the connection has broken
// meanwhile, and gives back what was paid.
class LeftSearch : public engine::Tracked {
 public:
  LeftSearch(std::unique_ptr<IMatchReq> request, std::shared_ptr<GameData> gameData);
  // False when a lost connection may have swallowed it: a race that the server then tells may be
  // the one that was given up.
  bool IsHeard() const { return cancellation->HasArrived(); }
  // Which hears from now on what rooms are told.
  void OnNextSearch() { request->Dispose(); }

 private:
  void Cancel();
  void OnStateTold(const core::EventStateTold&);

  const std::unique_ptr<IMatchReq> request;
  net::SentRequests::Ticket cancellation;
};

class GameRestoreControl {
 public:
  // Modes register when the server reports an unfinished race. That of a left search does not
  // count.
  void Register(std::shared_ptr<IGameRestorePipeline> restore);
  void OnSearchLeft(std::shared_ptr<LeftSearch> search) { leftSearch = std::move(search); }
  // Until the next race has begun.
  const std::shared_ptr<LeftSearch>& GetLeftSearch() const { return leftSearch; }
  // The server may not know that the player has left it.
  bool MayLeftSearchGoOn() const { return leftSearch && !leftSearch->IsHeard(); }
  bool CanRestore() const { return !restorePipelines.empty(); }
  // The last one. Should it be over by now, another may still run: it can be restored next.
  void DoRestore();
  void Dispose() { *this = {}; }

 private:
  std::vector<std::shared_ptr<IGameRestorePipeline>> restorePipelines;
  std::shared_ptr<LeftSearch> leftSearch;
};

// The one race of the moment:
//   GameFlowManager::Instance().Init(std::make_shared<PvpPipeline>(), pvpData);
//   GameFlowManager::Instance().GameStart();
class GameFlowManager : public engine::Singleton<GameFlowManager> {
 public:
  std::shared_ptr<race::GamePipeline> GamePipeline;
  GameRestoreControl Restore;

  // Null without a race.
  std::shared_ptr<GameData> GetGameData() const;
  IGameClient* GetGameClient() const;
  bool InProgress() const { return GamePipeline && GamePipeline->InProgress; }
  bool ReceivedFinishResult() const;

  void Init(std::shared_ptr<race::GamePipeline> pipeline, std::shared_ptr<GameData> gameData);
  void GameStart();
  // For a race that goes on without matching.
  void ConnectServer(std::shared_ptr<const RoomDetail> roomDetail);
  void QuitGame();
  void QuitToHome();
  // Dropped when it is of another room.
  void ReceiveFinishResult(std::shared_ptr<FinishResult> finishResult);
  void Dispose();
  // Once a frame, after the main socket: the race's own socket.
  void OnUpdate();
};

// Leads back into a race of one mode that the player has left, or has never reached.
template <class Pipeline, class Data>
class RestorePipeline : public IGameRestorePipeline {
 public:
  explicit RestorePipeline(std::shared_ptr<const RoomDetail> room) : room(std::move(room)) {}
  void Restore() override {
    auto& flow = GameFlowManager::Instance();
    const auto detail = room;  // this one may end with the next call
    flow.Init(std::make_shared<Pipeline>(), std::make_shared<Data>());
    flow.ConnectServer(detail);
  }

  // The server tells that such a race goes on without the player. It was found while he was away
  // when he still waits for it, and begins; else the next launch leads into it.
  static void Offer(std::shared_ptr<const RoomDetail> room) {
    if (room->RoomId.empty()) return;  // none does
    auto& flow = GameFlowManager::Instance();
    const auto race = std::dynamic_pointer_cast<Pipeline>(flow.GamePipeline);
    if (race && race->IsMatching()) return race->MatchReq->OnMatchSuccess(std::move(room));
    flow.Restore.Register(std::make_shared<RestorePipeline>(std::move(room)));
  }

 private:
  const std::shared_ptr<const RoomDetail> room;
};

}  // namespace racer::race
