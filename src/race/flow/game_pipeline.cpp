#include "race/flow/game_pipeline.h"

#include <fmt/core.h>

#include "core/analytics/firebase_analytics_util.h"
#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/events/race_events.h"
#include "core/loading/platform_splash.h"
#include "core/log/game_log.h"
#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/data/json.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/task/load_ticket.h"
#include "engine/task/waits.h"
#include "net/config/boot_config_manager.h"
#include "net/ws/ws_client.h"
#include "progression/advert/ad_manager.h"
#include "proto/parse_message.h"
#include "race/flow/game_flow_manager.h"
#include "race/flow/game_report.h"
#include "race/flow/race_results.h"
#include "race/room/battle_client.h"
#include "race/room/battle_events.h"
#include "race/room/battle_room_manager.h"
#include "race/stage/game_maps.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"
#include "roster/model/sub_scene_athlete.h"
#include "ui/loading/scene_mag.h"

namespace racer::race {

using core::EventStopGame;
using engine::Localise;
using net::WsClient;

namespace {

void Log(const std::string& text) {
  core::GameLogManager::Instance().Log(text, core::LogType::Log, core::LogOrigin::Battle);
}

// Remembers that the player has seen the result or, if there is none yet, has left the race.
void RecordOutcome(const GamePipeline& race) {
  if (!race.GameData || !race.GameData->RoomDetail) return;
  const std::string& room = race.GameData->RoomDetail->RoomId;
  if (race.GameData->FinishResult) {
    RaceResults::OnResultSeen(room);
  } else if (!race.MayBeOver()) {
    RaceResults::OnRaceLeft(room);
  }
}

// Waits one frame. After a long absence, the game may restart in this frame, which closes the
// result view at once. `race` is then null, so that the result does not count as seen.
engine::Task<> RecordOutcomeNextFrame(engine::Ref<GamePipeline> race) {
  co_await engine::NextFrame();
  if (race) RecordOutcome(*race);
}

// Preloads the tables and scenes of a race while the player waits for matchmaking.
void ReadAhead() {
  using Tables = net::BootConfigManager;
  for (net::Preloaded* table : std::initializer_list<net::Preloaded*>{
           &Tables::BasicResource, &Tables::Map, &Tables::Cosmetics, &Tables::Animal}) {
    engine::StartTask(table->Preload());
  }
  engine::ReadTemplateAhead(ui::Scenes::c_RunCamp);
  engine::ReadTemplateAhead(ui::Scenes::m_TrackMap);
}

void EndSplash() {
  if (const auto splash = core::PlatformSplash::Instance()) splash->EndNormalLoading();
}

}  // namespace

void GamePipeline::ScheduleTimeout(std::function<void()> action, float delay) {
  StopTimeout();
  timeout = engine::DelayedCall(*this, delay, std::move(action));
}

void GamePipeline::Init(std::shared_ptr<race::GameData> gameData) {
  GameData = std::move(gameData);
  MatchReq = CreateMatchReq();
  MatchReq->GetGameData = MatchLoading.GetGameData = [this] { return GameData; };
  Matchmaking.Init();
  GameClient = CreateBattleClient(*this);
}

void GamePipeline::Dispose() {
  ++roomLoads;
  GameData = nullptr;
  InProgress = RoomInitialized = false;
  if (MatchReq) MatchReq->Dispose();
  MatchLoading.Dispose();
  if (GameClient) GameClient->Disconnect();
  StopTimeout();
  problem.End();
  core::Bus().Publish(EventStopGame{});
  GameCoreManager::Instance().ClearData();
}

void GamePipeline::MatchStart() {
  RaceResults::OnMatchStarted();
  ReadAhead();
  MatchLoading.ShowLoading(GameData->MatchType);
  Matchmaking.Request();
}

void GamePipeline::ConnectServer() {
  NoteProgress();
  lastTry = lastProgress;
  ScheduleTimeout([this] { OnConnectTimeout(); });
  InProgress = true;
  roomLink = RoomLink::Fine;
  RaceResults::OnRoomFound(GameData->RoomDetail->RoomId);
  BattleRoomManager::Instance().RoomSetup();
  GameClient->StartConnection(GameData->RoomDetail->BattleUrl, GameData->RoomDetail->RoomId);
}

void GamePipeline::Resume(std::shared_ptr<const RoomDetail> roomDetail) {
  isResumed = true;
  GameData->RoomDetail = std::move(roomDetail);
  ConnectServer();
}

void GamePipeline::RestartMatchmaking() {
  isResumed = true;
  MatchStart();
}

void GamePipeline::OnConnectTimeout() {
  MatchLoading.ShowCancel([this] { CancelToReLaunch(); }, [this] { Reconnect(); });
}

void GamePipeline::DisconnectServer() {
  InProgress = false;
  GameClient->Disconnect();
  BattleRoomManager::Instance().RoomDisconnect();
  WsClient::Instance().InsureConnect();
}

// Reconnects to the room in the background. The pauses between attempts grow with the time since
// the last frame. Shows a message after two seconds. Does nothing if the player has continued on
// another device.
void GamePipeline::ReconnectInBackground() {
  constexpr double Noticeable = 2, ShortestPause = 2, PartOfAbsence = 0.25;
  if (roomLink != RoomLink::Lost || !InProgress || WsClient::Instance().IsKickedOut()) return;
  const double now = engine::Time::Now(), absence = now - lastProgress;
  if (GameClient->IsReconnecting()) {
    lastTry = now;
  } else if (now > lastTry + std::max(ShortestPause, absence * PartOfAbsence)) {
    lastTry = now;
    GameClient->ManualConnect();
  }
  if (absence > Noticeable && !problem.IsUnderWay()) OnClosedReconnect();
}

void GamePipeline::OnUpdate() {
  if (GameClient) GameClient->OnUpdate();
  ReconnectInBackground();
  if (!GameData || !IsStalled() || problem.IsUnderWay()) return;
  const auto lasts = [this] { return IsStalled(); };
  if (isLoading) return TipQuitToHome(Localise("unknown_error"), lasts);
  core::CommonMsgDialogCtx box =
      MakeRetryBox([this] { Reconnect(); }, [this] { AskWhetherToLeave(); });
  // Replaces the text about a connection error, because the connection may be fine.
  box.Title = Localise("label_notice");
  box.Msg = Localise("tip_no_answer_yet");
  box.BtnTxtNegative = Localise("ui_leave");
  problem.Begin(std::move(box), lasts);
}

void GamePipeline::AskWhetherToLeave() {
  NoteProgress();
  if (const auto race = AnimalsRunManager::Instance()) race->QuitClick();
}

void GamePipeline::OnConnected() {
  problem.End();
  roomLink = RoomLink::Fine;
  core::Bus().Publish(EventRoomConnected{});
  GameReport::BattleReport(GameReportEvents::BattleConnect, CompetitionType::None);
  Log("「Multiplayer Connected」");
}

void GamePipeline::OnError(const std::string& message) {
  Log("「Multiplayer Connect Error」 " + message);
}

void GamePipeline::OnReceiveEvent(const std::string& eventName, const std::string& bytes) {
  if (eventName == "init.room.info") {
    ReceiveRoomInit(bytes);
    Log("「Multiplayer Receive RoomInit」");
  } else if (eventName == "game.end") {
    DisconnectServer();
    if (!GameData->FinishResult) WaitForFinishResult(true, StallTimeout);
    Log("「Multiplayer Receive GameEnd」");
  } else {
    if (eventName == "frame.state" && !isLoading) NoteProgress();
    BattleEventsReceiver::OnReceiveEvent(eventName, bytes);
  }
}

void GamePipeline::OnClosed(int code) {
  constexpr int Normal = 1000, RoomNotExist = 4001;
  constexpr float ResultTime = 10;
  Log(fmt::format("「Multiplayer Connect Closed」{}", code));
  if (code == Normal && !InProgress) return;
  if (const auto race = AnimalsRunManager::Instance()) race->OnConnectionLost();
  // If the player has continued on another device, RoomNotExist does not prove that the race is
  // over.
  const bool isOver = code == RoomNotExist && !WsClient::Instance().IsKickedOut();
  if (isOver || !InProgress) {
    OnClosedRoomNotExist();
  } else if (code == Normal) {  // the race is over, and its result is on the way
    if (roomLink == RoomLink::Fine) roomLink = RoomLink::ClosedByServer;
    ScheduleTimeout([this] { OnClosedReconnect(); }, ResultTime);
  } else {
    roomLink = RoomLink::Lost;
  }
}

void GamePipeline::OnClosedReconnect() {
  StopTimeout();  // the retry box replaces it
  problem.Begin(MakeRetryBox([this] { Reconnect(); }, [this] { CancelToReLaunch(); },
                             core::CommonMsgDialogCtx::OrderAboveAll),
                [this] { return InProgress && !WsClient::Instance().IsKickedOut(); });
}

void GamePipeline::Reconnect() {
  constexpr float Noticeable = 1;
  NoteProgress();
  lastTry = lastProgress;
  if (RoomInitialized) {
    ScheduleTimeout([this] { ShowReconnecting(); }, Noticeable);
  } else {
    ScheduleTimeout([this] { OnConnectTimeout(); });
  }
  // If this attempt fails, ReconnectInBackground tries again.
  if (roomLink == RoomLink::ClosedByServer) roomLink = RoomLink::Lost;
  GameClient->ManualConnect();
  WsClient::Instance().InsureConnect();
}

void GamePipeline::ShowReconnecting() {
  core::CommonMsgDialogCtx ctx;
  ctx.Title = Localise("label_info");
  ctx.Msg = Localise("tip_connecting");
  ctx.BtnTxtNegative = Localise("label_cancel");
  ctx.NegativeAction = [this] { CancelToReLaunch(); };
  ctx.SortingOrder = core::CommonMsgDialogCtx::OrderAboveAll;
  problem.Begin(std::move(ctx), [this] { return GameClient->IsReconnecting(); });
}

void GamePipeline::OnClosedRoomNotExist() {
  constexpr float ResultDelay = 2;
  DisconnectServer();
  if (!RoomInitialized && Matchmaking.ContinueWithoutRoom()) return;
  if (CanResumeAnother()) {
    LeaveToLobby();
  } else if (!RoomInitialized) {
    WaitForFinishResult(true, ResultDelay);  // the lobby opens when the result arrives
  } else if (!GameData->FinishResult) {
    WaitForFinishResult(false);
  } else if (!isLoading) {
    HideFinishView();
    ShowResultView();
  }
}

void GamePipeline::TipQuitToHome(const std::string& message, std::function<bool()> lasts) {
  core::CommonMsgDialogCtx ctx;
  ctx.Title = Localise("label_notice");
  ctx.Msg = message;
  ctx.BtnTxtPositive = Localise("label_confirm");
  ctx.PositiveAction = [this] { LeaveToLobby(); };
  ctx.SortingOrder = core::CommonMsgDialogCtx::OrderAboveLoading;
  problem.Begin(std::move(ctx), std::move(lasts));
}

void GamePipeline::ReceiveRoomInit(const std::string& bytes) {
  RoomInitialized = true;
  GameFlowManager::Instance().Restore.OnMatchCanceled(nullptr);
  response::InitRoomInfo roomInfo;
  if (!ParseMessage(bytes, roomInfo)) return;
  // The server repeats the room's description after a reconnect. Ignores the repetition.
  if (GameData->RoomRule && roomInfo.belongroomid() == GameData->RoomDetail->RoomId) return;
  isLoading = true;
  NoteProgress();
  StopTimeout();
  MatchLoading.HideCancel({});
  auto rule = std::make_shared<RoomRule>();
  const std::string& rules = roomInfo.roomrule();  // may be empty
  if (!rules.empty() && !engine::ReadJson(rules, *rule, "room rule")) return OnRoomLoaded(false);
  GameData->RoomRule = rule;
  BattleRoomManager::Instance().RoomInit(roomInfo, rule);
  GameReport::BattleReport(GameReportEvents::BattleInit, CompetitionType::None);
  LoadGameAd();
  LoadGameAudio();
  engine::StartTask(LoadRoom());
}

engine::Task<> GamePipeline::LoadRoom() {
  const engine::LoadTicket ticket(*this, roomLoads);
  bool isLoaded = false;
  try {
    isLoaded = co_await GameCoreManager::Instance().LoadAsset();
  } catch (...) {
    engine::ReportFailure("load of a race");
  }
  if (ticket) OnRoomLoaded(isLoaded);
}

void GamePipeline::OnRoomLoaded(bool isLoaded) {
  if (!isLoaded) return TipQuitToHome(Localise("unknown_error"), [this] { return isLoading; });
  RaceResults::OnRoomJoined(GameData->RoomDetail->RoomId,
                            GameCoreManager::Instance().GetTrackedUnit());
  LoadGameBehavior();
  engine::StartTask(LoadGameScene());
}

void GamePipeline::LoadGameAd() {
  auto* const ads = core::Context::FindService<progression::AdManager>();
  if (!ads) return;
  const auto* const ad =
      engine::FindValue(ads->GetAdGame(), GameData->RoomDetail->GetCompetitionType());
  if (ad) ads->PrepareAd(ad->ViewId);
}

void GamePipeline::LoadGameAudio() {
  auto* const maps = core::Context::FindService<GameMaps>();
  const MapData* map = maps ? maps->GetMapData(BattleRoomManager::Room().MapId) : nullptr;
  core::AudioController::SetGameBgm(
      map ? fmt::format("theme_bgm_{}", static_cast<int>(map->ScenesType)) : std::string());
  core::AudioController::StopMusicFade();
}

engine::Task<> GamePipeline::LoadGameScene() {
  const engine::LoadTicket ticket(*this, roomLoads);
  EndSplash();
  co_await MatchLoading.CloseLoadingAsync();
  if (!ticket) co_return;
  if (const auto showcase = roster::SubSceneAthlete::Instance()) showcase->ClearAnimals();
  core::Dialog<>::CloseAllDialogs();
  ui::SceneMag::Instance().LoadScene(ui::Scenes::c_RunCamp);
  ui::SceneMag::Instance().AddScene(ui::Scenes::m_TrackMap);
  GameReport::BattleReport(GameReportEvents::OpenCloud, CompetitionType::None);
  co_await engine::Until([] {
    const auto race = AnimalsRunManager::Instance();
    return !race || race->GetCoreState() != GameCoreState::Prepare;
  });
  if (!ticket) co_return;
  isLoading = false;
  NoteProgress();
  if (GameData->FinishResult) ShowFinish();
  // Preloads the home scene, but only after the race's first frames, which are the slowest.
  co_await engine::Seconds(1);
  engine::ReadTemplateAhead(ui::Scenes::c_Camp);
}

void GamePipeline::NoteProgress() { lastProgress = engine::Time::Now(); }

// Whether the race has made no progress for too long. Loading can hang, or the room can stop
// sending, without any error. More time is allowed once the player's athletes have finished.
bool GamePipeline::IsStalled() const {
  const bool isExpected = isLoading || (RoomInitialized && InProgress && !GameData->FinishResult);
  const AthleteCoreData& athletes = GameCoreManager::Instance().AthleteData;
  const bool hasArrived =
      !athletes.PlayerUnits.empty() &&
      std::ranges::all_of(athletes.PlayerUnits, [&](int unit) { return athletes.IsFinish(unit); });
  const float longest = hasArrived ? FinishedStallTimeout : StallTimeout;
  return isExpected && engine::Time::Now() - std::max(lastProgress, lastTry) > longest;
}

bool GamePipeline::MayBeOver() const {
  const int own = GameCoreManager::Instance().GetTrackedUnit();
  const auto& finishes = BattleRoomManager::Room().SingleFinishData;
  return !InProgress || roomLink != RoomLink::Fine ||
         std::ranges::any_of(
             finishes, [&](const auto& finish) { return finish.second.entitynumber() == own; });
}

void GamePipeline::WaitForFinishResult(bool isAskedFor, float delay) {
  const auto lasts = [this] { return !GameData->FinishResult; };
  ScheduleTimeout(
      [=, this] {
        // Another device has received the result, or there is none.
        if (isAskedFor && WsClient::Instance().IsConnected())
          return TipQuitToHome(Localise("label_game_ended"), lasts);
        problem.Begin(
            MakeRetryBox([this] { WaitForFinishResult(true); }, [this] { CancelToReLaunch(); }),
            lasts);
      },
      delay);
  WsClient::Instance().InsureConnect();
}

void GamePipeline::ReceiveFinishResult(std::shared_ptr<FinishResult> finishResult) {
  if (IsMatchInterrupted() && !GameFlowManager::Instance().Restore.IsCancellationPending())
    return LeaveToLobby();
  if (!GameData || !GameData->RoomDetail) return;
  if (GameData->FinishResult) return;  // the server has resent it
  if (finishResult->RoomSeat != GameData->RoomDetail->RoomId) return;
  if (!RoomInitialized) return LeaveToLobby();
  InProgress = false;
  GameData->FinishResult = std::move(finishResult);
  StopTimeout();
  GameReport::BattleReport(GameReportEvents::BattleReceiveResult,
                           GameData->RoomDetail->GetCompetitionType());
  if (!isLoading) ShowFinish();
}

void GamePipeline::ShowFinish() {
  const bool isShown = engine::Guard("end of a race", [this] { ShowFinishView(); });
  core::Bus().Publish(core::EventReceiveFinishResult{});
  if (!isShown) ShowResultView();
}

void GamePipeline::ShowResultView() {
  if (!GameData) return;
  const CompetitionType type = GameData->RoomDetail->GetCompetitionType();
  try {
    DisconnectServer();
    core::Bus().Publish(EventStopGame{});
    DoResultViewShow();
    engine::StartTask(RecordOutcomeNextFrame(this));
  } catch (const std::exception& failure) {
    core::FirebaseAnalyticsUtil::SendEvent(
        core::FireBaseEventName::BattleFinishError,
        fmt::format("{}_{}", GetCompetitionName(type), failure.what()));
    QuitToHome();
  }
}

void GamePipeline::QuitGame() {
  BattleEventsSender::QuitGame();
  GameReport::BattleReport(GameReportEvents::BattleQuit, CompetitionType::None);
  QuitToHome();
}

void GamePipeline::QuitToHome() {
  RecordOutcome(*this);
  DisconnectServer();
  LoadHomeScene();
  ShowModeScreen();
  GameFlowManager::Instance().Dispose();
}

// Whether the room of this resumed race was never reached, and another unfinished race can be
// resumed.
bool GamePipeline::CanResumeAnother() const {
  return isResumed && !RoomInitialized && GameFlowManager::Instance().Restore.CanRestore();
}

void GamePipeline::LeaveToLobby() {
  DisconnectServer();
  if (CanResumeAnother()) return GameFlowManager::Instance().Restore.DoRestore();
  LoadHomeScene();
  GameFlowManager::Instance().Dispose();
}

void GamePipeline::LoadHomeScene() {
  core::AudioController::SetGameBgm("");
  EndSplash();
  core::Bus().Publish(EventStopGame{});
  core::Dialog<>::CloseAllDialogs();
  ui::SceneMag::Instance().LoadScene(ui::Scenes::c_Camp);
}

// Restarts the game, which then resumes the race if it still runs. If a resumed race cannot be
// reached, leads to the lobby instead, because a restart would only try to resume it again.
void GamePipeline::CancelToReLaunch() {
  if (isResumed && !RoomInitialized) return LeaveToLobby();
  DisconnectServer();
  GameFlowManager::Instance().Dispose();
  core::Bus().Publish(core::EventReLaunch{});
}

}  // namespace racer::race
