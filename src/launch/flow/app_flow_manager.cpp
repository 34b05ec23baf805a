#include "launch/flow/app_flow_manager.h"

#include "core/analytics/firebase_analytics_util.h"
#include "core/dialog/dialog.h"
#include "core/events/event_bus.h"
#include "core/loading/platform_splash.h"
#include "core/platform/reg.h"
#include "core/services/player_services.h"
#include "core/settings/game_config.h"
#include "core/settings/game_settings.h"
#include "economy/payment/payment_handler.h"
#include "engine/base/crash_report.h"
#include "engine/base/log.h"
#include "engine/data/update_rollback.h"
#include "engine/task/load_ticket.h"
#include "engine/task/waits.h"
#include "home/games/relaunch_delay.h"
#include "launch/account/network_settings.h"
#include "launch/flow/app_instance.h"
#include "net/account/login_helper.h"
#include "net/db/db.h"
#include "net/db/db_util.h"
#include "net/db/pass_phrase.h"
#include "net/ws/ws_client.h"
#include "race/flow/game_flow_manager.h"
#include "ui/loading/scene_mag.h"

namespace racer::launch {

using core::PlatformSplash;
using engine::Bind;

void AppFlowManager::Listen() {
  core::EventBus& bus = core::Bus();
  bus.Subscribe<EventLoginDone>(Bind<&AppFlowManager::LaunchGame>(this));
  bus.Subscribe<EventLogout>(Bind<&AppFlowManager::OnLogout>(this));
  bus.Subscribe<core::EventReLaunch>(Bind<&AppFlowManager::ReLaunchGame>(this));
  bus.Subscribe<EventApplicationPause>(Bind<&AppFlowManager::OnApplicationPause>(this));
  bus.Subscribe<core::EventBlockAutoReLaunch>(Bind<&AppFlowManager::OnBlockAutoReLaunch>(this));
  bus.Subscribe(Bind<&AppFlowManager::OnStateNeeded>(this));
  bus.Subscribe<core::EventHomeLoadEnd>(Bind<&AppFlowManager::OnHomeLoadEnd>(this));
}

void AppFlowManager::OnInit() {
  ++launches;
  ConnectionProblem.End();
  isEnterGame = blockAutoReLaunch = false;
  syncHandler.OnInit();
  pipelineHandler.OnInit();
}

void AppFlowManager::LaunchGame(const EventLoginDone&) {
  PlatformSplash::Instance()->ShowNormalLoading(false);
  SendLoginReport();
  engine::StartTask(LaunchFlow());
}

void AppFlowManager::SendLoginReport() {
  if (core::GameSettings::DebugMode) return;
  core::Reg::PlatformAPI().ReportBasicAnalytics("loginv2");
  core::FirebaseAnalyticsUtil::SendEvent(core::FireBaseEventName::Login);
}

// Opens the socket last, because its first push needs the services' handlers and a running
// LaunchPipelineWait.
engine::Task<> AppFlowManager::LaunchFlow() {
  const engine::LoadTicket ticket(*this, launches);
  try {
    const std::string userId = net::LoginHelper::GetUserId();
    engine::CrashReport::SetUserData("userId", userId);
    co_await net::PrepareFileKey(userId);
    if (!ticket) co_return;  // the player has logged out, or the game relaunches
    net::DB::New(userId);
    net::DBUtil::CheckUpgrade(core::Reg::PlatformAPI().GetVersionCode());
    core::PlayerServices::Startup();
    engine::StartTask(LaunchPipelineWait());
    AppNetworkHandler::LaunchSocket();
  } catch (...) {
    // Offers a retry, because the player would otherwise be stuck on the splash screen.
    engine::ReportFailure("launch");
    AppNetworkHandler::ShowReConnectDialog("unknown_error");
  }
}

engine::Task<> AppFlowManager::LaunchPipelineWait() {
  const bool isReady = co_await pipelineHandler.ProcessPipelinesAsync();
  if (!isReady) {
    engine::LogInfo("LaunchPipelineWait Cancelled");
    co_return;
  }
  isEnterGame = true;
  enterHandler.LaunchLoadScene();
}

void AppFlowManager::OnLogout(const EventLogout&) {
  ClearGame();
  Session = SessionMonitor();
}

void AppFlowManager::ClearGame() {
  core::Dialog<>::CloseAllDialogs();
  AppNetworkHandler::ReliableMsgSave();
  net::WsClient::Instance().CloseForGood();
  race::GameFlowManager::Instance().Dispose();
  // Clears the scenes before it disposes the player's services, because running animations use the
  // services.
  ui::SceneMag::Instance().Clear();
  if (const auto player = core::Context::GetPlayerCtx()) player->Dispose();
  OnInit();
}

void AppFlowManager::ReLaunchGame(const core::EventReLaunch&) {
  PlatformSplash::Instance()->ShowNormalLoading(true);
  ClearGame();
  engine::UpdateRollback::Instance().OnRelaunch();
  engine::StartTask(LaunchFlow());
}

void AppFlowManager::OnHomeLoadEnd(const core::EventHomeLoadEnd&) {
  engine::UpdateRollback::ResetFailures();
  engine::StartTask(ConfirmUpdate());
}

engine::Task<> AppFlowManager::ConfirmUpdate() {
  const engine::LoadTicket ticket(*this, launches);
  co_await engine::RealSeconds(engine::UpdateRollback::StableHomeSeconds);
  if (ticket) engine::UpdateRollback::Instance().OnHomeStable();
}

// Stores which pushes have arrived, because the player may never come back. If the player leaves
// during the launch or a race, also resets the count of failed starts. Otherwise, a start that has
// not reached the home yet would count against a new update.
void AppFlowManager::OnLeave() {
  AppNetworkHandler::ReliableMsgSave();
  if (!isEnterGame || race::GameFlowManager::Instance().GamePipeline)
    engine::UpdateRollback::ResetFailures();
}

void AppFlowManager::OnApplicationPause(const EventApplicationPause& pause) {
  if (pause.PauseStatus) return OnLeave();
  if (!net::LoginHelper::IsLogin(0)) return;
  // Does not reconnect if the player has logged in on another device, because that would log the
  // other device out. The player decides in the reconnect box. A relaunch may drop other pushes
  // that have arrived but are not handled yet. This does no harm, because the server then sends
  // their contents again.
  const net::WsClient& socket = net::WsClient::Instance();
  if (socket.IsKickedOut() || socket.WasKickedOut()) return;
  // Measures the time since the last frame, not since the pause was reported, because a computer
  // reports its sleep only after waking up.
  const double away = AppInstance::Instance()->GetSecondsSinceLastFrame();
  const bool isLongAway = away >= core::GameConfig::AutoReLaunchTime;
  if (isEnterGame && !blockAutoReLaunch && isLongAway && !home::MustDelayRelaunch()) {
    ReLaunchGame({});
  } else {
    AppNetworkHandler::DoReconnect();
  }
  blockAutoReLaunch = false;
}

// Reconnects, so that the server sends the player's state again. Does nothing during a race, a
// mini-game or a purchase.
void AppFlowManager::OnStateNeeded(const core::EventStateNeeded&) {
  const bool isBusy = race::GameFlowManager::Instance().GamePipeline || home::MustDelayRelaunch() ||
                      economy::PaymentHandler::Instance().IsUnderWay();
  if (isEnterGame && !isBusy) net::WsClient::Instance().Renew();
}

}  // namespace racer::launch
