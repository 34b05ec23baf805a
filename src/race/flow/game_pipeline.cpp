/*
 * Runs one race from matchmaking through connection, loading and play to the result and the way
 * home. MatchStart searches for a room, while Resume enters a known one; both need the GameData
 * set by Init. Room events arrive in OnReceiveEvent, which starts the load on the first room
 * description. RoomInitialized, IsLoading and GameData->FinishResult tell the later steps how far
 * the race has come. Leaving disposes the pipeline through GameFlowManager, so the loading
 * coroutines hold a ticket that tells them whether to go on.
 */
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
  // Before a room is known, or after Dispose, there is no room id to record.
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
  // The loads are started but not awaited, so matchmaking does not wait for them.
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

// A new timeout replaces the pending one, so at most one action is waiting at a time.
void GamePipeline::ScheduleTimeout(std::function<void()> action, float delay) {
  StopTimeout();
  timeout = engine::DelayedCall(*this, delay, std::move(action));
}

void GamePipeline::Init(std::shared_ptr<race::GameData> gameData) {
  GameData = std::move(gameData);
  MatchReq = CreateMatchReq();
  // Captures `this` rather than the data, so both get whatever GameData holds when they ask, which
  // is null after Dispose.
  MatchReq->GetGameData = MatchLoading.GetGameData = [this] { return GameData; };
  Matchmaking.Init();
  GameClient = CreateBattleClient(*this);
}

void GamePipeline::Dispose() {
  // Invalidates the tickets of loads still under way, so that they stop after their current wait
  // instead of using a race without data.
  ++roomLoads;
  GameData = nullptr;
  RoomInitialized = IsLoading = false;
  RoomLink.End();
  if (MatchReq) MatchReq->Dispose();
  MatchLoading.Dispose();
  if (GameClient) GameClient->Disconnect();
  StopTimeout();
  Problem.End();
  core::Bus().Publish(EventStopGame{});
  GameCoreManager::Instance().ClearData();
}

void GamePipeline::MatchStart() {
  RaceResults::OnMatchStarted();
  ReadAhead();
  MatchLoading.ShowLoading(GameData->MatchType);
  Matchmaking.Request();
}

// Needs GameData->RoomDetail, which supplies the room's id and address. RoomLink and
// BattleRoomManager are prepared before the connection starts, so that the first events find them
// ready.
void GamePipeline::ConnectServer() {
  RoomLink.Begin();
  RaceResults::OnRoomFound(GameData->RoomDetail->RoomId);
  BattleRoomManager::Instance().RoomSetup();
  GameClient->StartConnection(GameData->RoomDetail->BattleUrl, GameData->RoomDetail->RoomId);
}

void GamePipeline::Resume(std::shared_ptr<const RoomDetail> roomDetail) {
  // Matters as long as the room is not reached: CanResumeAnother and CancelToReLaunch then choose
  // a different way out.
  isResumed = true;
  GameData->RoomDetail = std::move(roomDetail);
  ConnectServer();
}

void GamePipeline::RestartMatchmaking() {
  // A restarted search counts as resumed too, so CancelToReLaunch leads to the lobby if no room is
  // reached.
  isResumed = true;
  MatchStart();
}

void GamePipeline::DisconnectServer() {
  RoomLink.End();
  GameClient->Disconnect();
  BattleRoomManager::Instance().RoomDisconnect();
  WsClient::Instance().InsureConnect();
}

void GamePipeline::OnUpdate() {
  if (GameClient) GameClient->OnUpdate();
  RoomLink.Update();
}

void GamePipeline::OnConnected() {
  RoomLink.OnConnected();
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
    // The result may have arrived before this event; then there is nothing to wait for.
    if (!GameData->FinishResult) WaitForFinishResult(true, StallTimeout);
    Log("「Multiplayer Receive GameEnd」");
  } else {
    // Frames that arrive during loading do not count as progress. LoadGameScene notes progress
    // itself when loading is done.
    if (eventName == "frame.state" && !IsLoading) RoomLink.NoteProgress();
    BattleEventsReceiver::OnReceiveEvent(eventName, bytes);
  }
}

void GamePipeline::OnClosed(int code) {
  constexpr int Normal = 1000, RoomNotExist = 4001;
  Log(fmt::format("「Multiplayer Connect Closed」{}", code));
  // A normal close of a race that is no longer in progress needs no reaction.
  if (code == Normal && !InProgress()) return;
  if (const auto race = AnimalsRunManager::Instance()) race->OnConnectionLost();
  // If the player has continued on another device, RoomNotExist does not prove that the race is
  // over.
  const bool isOver = code == RoomNotExist && !WsClient::Instance().IsKickedOut();
  // While the race is in progress, code 1000 goes on to RoomLink with true and code 1006 with
  // false. Code 4001 ends the race here unless the player was kicked out.
  if (isOver || !InProgress()) return OnClosedRoomNotExist();
  RoomLink.OnClosed(code == Normal);
}

// Chooses the way out once the room is gone. The order matters: if the room was never reached,
// matchmaking may continue; next, another unfinished race is tried; only then is the result
// awaited or shown.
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
  } else if (!IsLoading) {
    // During loading neither call is made, because LoadGameScene shows the finish when it is done.
    HideFinishView();
    ShowResultView();
  }
}

// Confirming leads to the lobby or to another unfinished race. `lasts` goes along with the dialog
// because the problem can end by itself, for example when the result arrives.
void GamePipeline::TipQuitToHome(const std::string& message, std::function<bool()> lasts) {
  core::CommonMsgDialogCtx ctx;
  ctx.Title = Localise("label_notice");
  ctx.Msg = message;
  ctx.BtnTxtPositive = Localise("label_confirm");
  ctx.PositiveAction = [this] { LeaveToLobby(); };
  ctx.SortingOrder = core::CommonMsgDialogCtx::OrderAboveLoading;
  Problem.Begin(std::move(ctx), std::move(lasts));
}

void GamePipeline::ReceiveRoomInit(const std::string& bytes) {
  // Set before parsing, because the arrival of this event already shows that the room was reached.
  RoomInitialized = true;
  // Being in a room settles canceled matchmaking, so unfinished races can be registered again.
  GameFlowManager::Instance().Restore.OnMatchCanceled(nullptr);
  response::InitRoomInfo roomInfo;
  if (!ParseMessage(bytes, roomInfo)) return;
  // The server repeats the room's description after a reconnect. Ignores the repetition.
  if (GameData->RoomRule && roomInfo.belongroomid() == GameData->RoomDetail->RoomId) return;
  IsLoading = true;
  RoomLink.NoteProgress();
  StopTimeout();
  MatchLoading.HideCancel({});
  auto rule = std::make_shared<RoomRule>();
  const std::string& rules = roomInfo.roomrule();  // may be empty
  // An empty rule keeps the defaults of RoomRule. A rule that cannot be read counts as a failed
  // load, so the player gets the same notice.
  if (!rules.empty() && !engine::ReadJson(rules, *rule, "room rule")) return OnRoomLoaded(false);
  // Also marks the description as handled: the check above ignores a repetition once RoomRule is
  // set.
  GameData->RoomRule = rule;
  BattleRoomManager::Instance().RoomInit(roomInfo, rule);
  GameReport::BattleReport(GameReportEvents::BattleInit, CompetitionType::None);
  LoadGameAd();
  LoadGameAudio();
  engine::StartTask(LoadRoom());
}

engine::Task<> GamePipeline::LoadRoom() {
  // Taken before the wait, so that a Dispose in the meantime is noticed afterwards.
  const engine::LoadTicket ticket(*this, roomLoads);
  bool isLoaded = false;
  try {
    isLoaded = co_await GameCoreManager::Instance().LoadAsset();
  } catch (...) {
    // An exception leaves isLoaded false and so ends like an ordinary failed load.
    engine::ReportFailure("load of a race");
  }
  if (ticket) OnRoomLoaded(isLoaded);
}

void GamePipeline::OnRoomLoaded(bool isLoaded) {
  // IsLoading stays true after a failure, so the notice lasts until Dispose clears it.
  if (!isLoaded) return TipQuitToHome(Localise("unknown_error"), [this] { return IsLoading; });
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
  // Scenes type 2 gives theme_bgm_2. Without a known map, the name is left empty.
  core::AudioController::SetGameBgm(
      map ? fmt::format("theme_bgm_{}", static_cast<int>(map->ScenesType)) : std::string());
  core::AudioController::StopMusicFade();
}

engine::Task<> GamePipeline::LoadGameScene() {
  const engine::LoadTicket ticket(*this, roomLoads);
  EndSplash();
  co_await MatchLoading.CloseLoadingAsync();
  // The race may have been disposed while the loading view was closing, and the home scene must
  // not be replaced then.
  if (!ticket) co_return;
  if (const auto showcase = roster::SubSceneAthlete::Instance()) showcase->ClearAnimals();
  core::Dialog<>::CloseAllDialogs();
  ui::SceneMag::Instance().LoadScene(ui::Scenes::c_RunCamp);
  ui::SceneMag::Instance().AddScene(ui::Scenes::m_TrackMap);
  GameReport::BattleReport(GameReportEvents::OpenCloud, CompetitionType::None);
  // Waits until the race leaves Prepare. The wait also ends if there is no manager, so a closed
  // scene cannot hold this coroutine forever.
  co_await engine::Until([] {
    const auto race = AnimalsRunManager::Instance();
    return !race || race->GetCoreState() != GameCoreState::Prepare;
  });
  if (!ticket) co_return;
  IsLoading = false;
  RoomLink.NoteProgress();
  // ReceiveFinishResult only stores a result that arrives during loading, so it is shown here.
  if (GameData->FinishResult) ShowFinish();
  // Preloads the home scene, but only after the race's first frames, which are the slowest.
  co_await engine::Seconds(1);
  // Uses no member of the race, which may be gone after the last wait, so the ticket is not
  // checked again.
  engine::ReadTemplateAhead(ui::Scenes::c_Camp);
}

// True if RoomLink reports trouble or the player's own unit is among the finishers. RecordOutcome
// then does not note the race as left.
bool GamePipeline::MayBeOver() const {
  const int own = GameCoreManager::Instance().GetTrackedUnit();
  const auto& finishes = BattleRoomManager::Room().SingleFinishData;
  return !RoomLink.IsFine() || std::ranges::any_of(finishes, [&](const auto& finish) {
    return finish.second.entitynumber() == own;
  });
}

// Prompts the player if no result has come after the delay. With isAskedFor false, the box offers
// a retry, which waits again with true. If the main socket is connected when that wait ends, the
// player is told that the game has ended instead of being asked once more.
void GamePipeline::WaitForFinishResult(bool isAskedFor, float delay) {
  // Ends when the result arrives, or if the server sends the player to another room.
  const auto lasts = [this] { return !InProgress() && !GameData->FinishResult; };
  ScheduleTimeout(
      [=, this] {
        // Another device has received the result, or there is none.
        if (isAskedFor && WsClient::Instance().IsConnected())
          return TipQuitToHome(Localise("label_game_ended"), lasts);
        Problem.Begin(
            MakeRetryBox([this] { WaitForFinishResult(true); }, [this] { CancelToReLaunch(); }),
            lasts);
      },
      delay);
  WsClient::Instance().InsureConnect();
}

void GamePipeline::ReceiveFinishResult(std::shared_ptr<FinishResult> finishResult) {
  // After interrupted matchmaking, a result leads to the lobby unless the server may still be
  // running a canceled search.
  if (Matchmaking.IsInterrupted() && !GameFlowManager::Instance().Restore.IsCancellationPending())
    return LeaveToLobby();
  if (!GameData || !GameData->RoomDetail) return;
  if (GameData->FinishResult) return;  // the server has resent it
  if (finishResult->RoomSeat != GameData->RoomDetail->RoomId) return;
  // The room was never entered, so there is no race scene in which to show a finish.
  if (!RoomInitialized) return LeaveToLobby();
  RoomLink.End();
  // Storing the result also makes the `lasts` condition of WaitForFinishResult false, so its box
  // no longer applies.
  GameData->FinishResult = std::move(finishResult);
  StopTimeout();
  GameReport::BattleReport(GameReportEvents::BattleReceiveResult,
                           GameData->RoomDetail->GetCompetitionType());
  if (!IsLoading) ShowFinish();
}

void GamePipeline::ShowFinish() {
  // The event is published whether or not the finish view succeeds. If the view fails, the result
  // view opens directly, so the race still reaches its end.
  const bool isShown = engine::Guard("end of a race", [this] { ShowFinishView(); });
  core::Bus().Publish(core::EventReceiveFinishResult{});
  if (!isShown) ShowResultView();
}

void GamePipeline::ShowResultView() {
  if (!GameData) return;
  // Read outside the try block, because the error report in the catch block needs it too.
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
    // A result view that fails must not hold the player here, so the way home is taken after the
    // report.
    QuitToHome();
  }
}

void GamePipeline::QuitGame() {
  // Sent first, because QuitToHome closes the battle connection.
  BattleEventsSender::QuitGame();
  GameReport::BattleReport(GameReportEvents::BattleQuit, CompetitionType::None);
  QuitToHome();
}

void GamePipeline::QuitToHome() {
  // Recorded before the cleanup: DisconnectServer ends RoomLink, which MayBeOver consults, and
  // Dispose clears the room id and the result.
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
  // Resuming another race replaces this one through GameFlowManager::Init, which disposes it, so
  // nothing may follow here.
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
  // Disposed before the event, so that the restart begins without a current race.
  GameFlowManager::Instance().Dispose();
  core::Bus().Publish(core::EventReLaunch{});
}

}  // namespace racer::race
