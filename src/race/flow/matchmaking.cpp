#include "race/flow/matchmaking.h"

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/events/race_events.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "net/ws/ws_client.h"
#include "progression/unlock/main_game.h"
#include "race/flow/game_flow_manager.h"
#include "race/flow/game_report.h"
#include "race/flow/race_results.h"

namespace racer::race {

using net::WsClient;

void Matchmaking::Init() {
  race.MatchReq->OnMatchSuccess = [this](auto room) { OnFound(std::move(room)); };
  race.MatchReq->OnMatchRefused = [this] {
    if (race.IsMatching()) End();
  };
  WsClient::Instance().EventConnectionLost += engine::Bind<&Matchmaking::OnConnectionLost>(this);
  core::Bus().Subscribe(engine::Bind<&Matchmaking::OnStateReceived>(this));
}

void Matchmaking::Request() {
  if (requests++ == 0) begun = engine::Time::SinceStart();
  AwaitRoom();
  race.MatchReq->StartMatch();
  connection = WsClient::Instance().IsConnected() ? Connection::Kept : Connection::Lost;
}

// Lets the player cancel if no room is found soon or, if there is no matching view, also retry.
// Races without a matching view are free, so a retry never charges twice.
void Matchmaking::AwaitRoom() {
  race.MatchLoading.HideCancel({});  // it may still lead out of a room that is gone
  race.ScheduleTimeout(
      [this] { race.MatchLoading.ShowCancel([this] { Cancel(); }, [this] { Request(); }); });
}

void Matchmaking::OnFound(std::shared_ptr<const RoomDetail> room) {
  // The server may change the room until the player joins it.
  const bool isNew =
      race.IsMatching() || (!race.RoomInitialized && *room != *race.GameData->RoomDetail);
  // The room may be that of a canceled search. If so, waits for OnStateReceived.
  const bool isDoubtful =
      IsInterrupted() && GameFlowManager::Instance().Restore.IsCancellationPending();
  if (!isNew || isDoubtful) return;
  race.MatchLoading.HideCancel({});
  const CompetitionType type = room->GetCompetitionType();
  race.GameData->RoomDetail = std::move(room);
  if (auto* const mainGame = core::Context::FindService<progression::MainGame>())
    mainGame->SetGameType(type);
  GameReport::BattleReport(GameReportEvents::MatchResult, type);
  core::Bus().Publish(core::EventMatchSuccess{});
  race.ConnectServer();
}

// Called after a reconnect. If the server has found a race meanwhile, the player has already joined
// it. Otherwise repeats the matchmaking request. If the player could pay twice, cancels it instead,
// which refunds them.
void Matchmaking::OnStateReceived(const core::EventStateReceived& state) {
  if (connection == Connection::Lost) connection = Connection::Restored;
  if (!IsInterrupted()) return;
  if (state.isComplete || race.MatchReq->CanRepeatStart()) {
    Request();
  } else {
    Cancel();
    core::TipsDialog::ShowDialog(engine::Localise("unknown_error"));
  }
}

bool Matchmaking::ContinueWithoutRoom() {
  auto& restore = GameFlowManager::Instance().Restore;
  if (!restore.GetCanceledMatch() && requests < 2) return false;
  restore.OnMatchCanceled(nullptr);
  requests = 1;
  race.GameData->RoomDetail = nullptr;
  const bool mustRepeat = connection == Connection::Restored && race.MatchReq->CanRepeatStart();
  mustRepeat ? Request() : AwaitRoom();
  return true;
}

void Matchmaking::Cancel() {
  if (!race.IsMatching()) return;  // too late: a race was found and is paid for
  auto left = std::make_shared<CanceledMatch>(std::move(race.MatchReq), race.GameData);
  End();
  GameFlowManager::Instance().Restore.OnMatchCanceled(std::move(left));
}

void Matchmaking::End() {
  race.MatchLoading.CloseLoading();
  core::Bus().Publish(core::EventMatchCancel{});
  GameFlowManager::Instance().Dispose();
}

bool Matchmaking::IsInterrupted() const {
  return race.IsMatching() && connection != Connection::Kept;
}

bool Matchmaking::MayHaveMissedRace(std::int32_t milliseconds) const {
  return (connection != Connection::Kept || requests > 1) &&
         (engine::Time::SinceStart() - begun) * 1000 >= milliseconds;
}

CanceledMatch::CanceledMatch(std::unique_ptr<IMatchReq> left, std::shared_ptr<GameData> gameData)
    : request(std::move(left)) {
  request->GetGameData = [gameData = std::move(gameData)] { return gameData; };
  // If the cancellation comes too late, the race runs without the player. Registers its room, so
  // that the lobby shows the result.
  request->OnMatchSuccess = [](const auto& room) { RaceResults::OnRoomFound(room->RoomId); };
  request->OnMatchRefused = nullptr;
  core::Bus().Subscribe(engine::Bind<&CanceledMatch::OnStateReceived>(this));
  Cancel();
}

void CanceledMatch::Cancel() {
  request->CancelMatch();
  cancellation = net::SentRequests::Instance().FollowUntilAcknowledged();
}

// Resends the cancellation if it was lost. Does nothing if another race has been found since,
// because the server could cancel that race.
void CanceledMatch::OnStateReceived(const core::EventStateReceived&) {
  const auto next = GameFlowManager::Instance().GamePipeline;
  const bool isLost = !IsAcknowledged() && net::SentRequests::IsStateOlderThan(cancellation);
  if (isLost && (!next || next->IsMatching())) Cancel();
}

}  // namespace racer::race
