#include "race/flow/room_link.h"

#include "engine/data/localisation.h"
#include "net/ws/ws_client.h"
#include "race/flow/game_pipeline.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"

namespace racer::race {

using core::CommonMsgDialogCtx;
using engine::Localise;
using net::WsClient;

void RoomLink::Begin() {
  state = State::Fine;
  AwaitConnection();
}

// Lets the player leave if the connection takes long.
void RoomLink::AwaitConnection() {
  constexpr float Noticeable = 1;
  lastProgress = lastTry = engine::Time::Now();
  if (race.RoomInitialized) return race.ScheduleTimeout([this] { ShowReconnecting(); }, Noticeable);
  AwaitDescription();
}

// Lets the player leave if the room does not describe the race soon.
void RoomLink::AwaitDescription() {
  race.MatchLoading.HideCancel({});
  race.ScheduleTimeout([this] {
    race.MatchLoading.ShowCancel([this] { race.CancelToReLaunch(); }, [this] { Reconnect(); });
  });
}

void RoomLink::OnConnected() {
  if (!IsInUse()) return;
  state = State::Fine;
  if (!race.RoomInitialized) AwaitDescription();
}

void RoomLink::OnClosed(bool isRaceOver) {
  constexpr float ResultTime = 10;
  if (isRaceOver) race.ScheduleTimeout([this] { OfferRetry(); }, ResultTime);
  state = isRaceOver && state != State::Lost ? State::ClosedByServer : State::Lost;
}

void RoomLink::NoteProgress() { lastProgress = engine::Time::Now(); }

void RoomLink::Update() {
  // After a kick-out, the player has continued on another device.
  if (state == State::Lost && !WsClient::Instance().IsKickedOut()) ReconnectInBackground();
  if (IsStalled() && !race.Problem.IsUnderWay()) OfferToLeave();
}

// The pauses between attempts grow with the time since the last frame. Shows a message after two
// seconds.
void RoomLink::ReconnectInBackground() {
  constexpr double Noticeable = 2, ShortestPause = 2, PartOfAbsence = 0.25;
  const double now = engine::Time::Now(), absence = now - lastProgress;
  if (race.GameClient->IsReconnecting()) {
    lastTry = now;
  } else if (now > lastTry + std::max(ShortestPause, absence * PartOfAbsence)) {
    lastTry = now;
    race.GameClient->ManualConnect();
  }
  if (absence > Noticeable && !race.Problem.IsUnderWay()) OfferRetry();
}

void RoomLink::OfferRetry() {
  race.StopTimeout();  // the retry box replaces it
  race.Problem.Begin(
      MakeRetryBox([this] { Reconnect(); }, [this] { race.CancelToReLaunch(); },
                   CommonMsgDialogCtx::OrderAboveAll),
      [this] { return IsInUse() && !IsFine() && !WsClient::Instance().IsKickedOut(); });
}

void RoomLink::Reconnect() {
  AwaitConnection();
  // If this attempt fails, ReconnectInBackground tries again.
  if (state == State::ClosedByServer) state = State::Lost;
  race.GameClient->ManualConnect();
  WsClient::Instance().InsureConnect();
}

void RoomLink::ShowReconnecting() {
  CommonMsgDialogCtx box;
  box.Title = Localise("label_info");
  box.Msg = Localise("tip_connecting");
  box.BtnTxtNegative = Localise("label_cancel");
  box.NegativeAction = [this] { race.CancelToReLaunch(); };
  box.SortingOrder = CommonMsgDialogCtx::OrderAboveAll;
  race.Problem.Begin(std::move(box), [this] { return race.GameClient->IsReconnecting(); });
}

// Whether the race has made no progress for too long. Loading can hang, or the room can stop
// sending, without any error. More time is allowed once the player's athletes have finished.
bool RoomLink::IsStalled() const {
  constexpr float FinishedStallTimeout = 120;
  const bool isExpected =
      race.IsLoading || (race.RoomInitialized && IsInUse() && !race.GameData->FinishResult);
  const AthleteCoreData& athletes = GameCoreManager::Instance().AthleteData;
  const bool hasArrived =
      !athletes.PlayerUnits.empty() &&
      std::ranges::all_of(athletes.PlayerUnits, [&](int unit) { return athletes.IsFinish(unit); });
  const float longest = hasArrived ? FinishedStallTimeout : GamePipeline::StallTimeout;
  return isExpected && engine::Time::Now() - std::max(lastProgress, lastTry) > longest;
}

void RoomLink::OfferToLeave() {
  const auto lasts = [this] { return IsStalled(); };
  if (race.IsLoading) return race.TipQuitToHome(Localise("unknown_error"), lasts);
  const auto askWhetherToLeave = [this] {
    NoteProgress();
    if (const auto run = AnimalsRunManager::Instance()) run->QuitClick();
  };
  CommonMsgDialogCtx box = MakeRetryBox([this] { Reconnect(); }, askWhetherToLeave);
  // Replaces the text about a connection error, because the connection may be fine.
  box.Title = Localise("label_notice");
  box.Msg = Localise("tip_no_answer_yet");
  box.BtnTxtNegative = Localise("ui_leave");
  race.Problem.Begin(std::move(box), lasts);
}

}  // namespace racer::race
