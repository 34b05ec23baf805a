/*
 * Reacts to the main socket from the first connection until the player enters the game. The
 * network handler opens the socket, the sync handler confirms what the server sends over it, and
 * the enter handler chooses the first scene once the launch is complete. When a connection ends,
 * AppFlowManager's Session takes note, and DoReconnect later uses its verdict to choose between
 * reconnecting and relaunching. That verdict depends on order: OnTry has to run before an attempt,
 * and OnEnd before IsLost is asked.
 */
#include "launch/flow/app_handlers.h"

#include "core/analytics/firebase_analytics_util.h"
#include "core/events/event_bus.h"
#include "core/loading/platform_splash.h"
#include "core/log/game_log.h"
#include "core/platform/reg.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "engine/loop/time.h"
#include "engine/loop/time_freeze.h"
#include "engine/task/waits.h"
#include "launch/account/account_flow.h"
#include "launch/account/network_settings.h"
#include "launch/flow/app_flow_manager.h"
#include "net/account/login_helper.h"
#include "net/push/push_msg_controller.h"
#include "net/push/ws_client_events.h"
#include "net/time/server_time_manager.h"
#include "net/ws/ws_client.h"
#include "progression/guide/guide_manager.h"
#include "race/flow/game_flow_manager.h"
#include "ui/loading/scene_mag.h"

namespace racer::launch {

using core::PlatformSplash;
using engine::Bind;
using net::PushMsgController;
using net::WsClient;
using net::WsClientEvents;

// Starts from the current count, so that connections opened before this monitor was created do not
// look new to OnEnd.
SessionMonitor::SessionMonitor() : openings(WsClient::Instance().CountOpenings()) {}

void SessionMonitor::OnTry() { lastTry = engine::Time::SinceStart(); }

// Counts short connections in a row that brought no state. For example, `openings` is 3, the try
// was at second 100 and the end comes at second 104. A new count of 4 shows that a connection has
// opened, so shortConnections rises by 1. If the same end is reported twice, the second call finds
// 4 again and changes nothing.
void SessionMonitor::OnEnd() {
  constexpr double Short = 10;
  const int now = WsClient::Instance().CountOpenings();
  if (std::exchange(openings, now) == now) return;  // the connection has not even opened
  const bool isShort = engine::Time::SinceStart() - lastTry < Short;
  // The exchange comes before the test of isShort, so that isKnown is also cleared after a long
  // connection and cannot vouch for the next one.
  shortConnections = !std::exchange(isKnown, false) && isShort ? shortConnections + 1 : 0;
}

// Withholds the verdict while a connection is open or being opened, because that one may still
// bring the state.
bool SessionMonitor::IsLost() const {
  const WsClient& client = WsClient::Instance();
  return shortConnections > 1 && !client.IsConnected() && !client.IsReconnecting();
}

AppNetworkHandler::AppNetworkHandler() {
  WsClient& client = WsClient::Instance();
  client.EventKickOut += Bind<&AppNetworkHandler::EventKickOut>(this);
  client.EventNetworkError += Bind<&AppNetworkHandler::EventNetworkError>(this);
  client.EventTimestampSynced += Bind<&AppNetworkHandler::EventTimestampSynced>(this);
  PushMsgController& pushes = PushMsgController::Instance();
  pushes.AddHandler(WsClientEvents::LaunchTimeout, Bind<&AppNetworkHandler::LaunchTimeout>(this));
  pushes.AddHandler(WsClientEvents::LaunchProgress, Bind<&AppNetworkHandler::LaunchProgress>(this));
}

// If the server closes several connections in a row during launch, the login has expired. Forgets
// the token in that case.
void AppNetworkHandler::EventKickOut() {
  AppFlowManager& flow = AppFlowManager::Instance();
  // Must come before IsLost, so that the connection that has just ended counts. The count can
  // reach 2 across relaunches, because AppFlowManager::OnInit leaves Session alone.
  flow.Session.OnEnd();
  if (!flow.IsEnterGame() && flow.Session.IsLost()) net::LoginHelper::ForgetToken();
  ShowReConnectDialog();
}

// During a race, reconnects without a dialog, because the result arrives over this socket.
void AppNetworkHandler::EventNetworkError(const std::string& error) {
  AppFlowManager::Instance().Session.OnEnd();
  const bool isRacing = race::GameFlowManager::Instance().InProgress();
  if (isRacing) {
    engine::StartTask(ReconnectSoon());
  } else if (!WsClient::Instance().IsReconnecting()) {
    ShowReConnectDialog();
  }
  core::FirebaseAnalyticsUtil::SendEvent(core::FireBaseEventName::WsError, error);
}

// Checks everything again after the wait, because in these two seconds the race may have ended or
// another call may have started to reconnect.
engine::Task<> AppNetworkHandler::ReconnectSoon() {
  co_await engine::RealSeconds(2);
  WsClient& client = WsClient::Instance();
  const bool isRacing = race::GameFlowManager::Instance().InProgress();
  if (isRacing && !client.IsConnected() && !client.IsReconnecting()) client.InsureConnect();
}

void AppNetworkHandler::EventTimestampSynced(std::int64_t timestamp) {
  net::ServerTimeManager::OnTimestampSynced(timestamp);
}

void AppNetworkHandler::LaunchProgress(const pb::LaunchProgressResp& progress) {
  if (PlatformSplash::Instance())
    PlatformSplash::Instance()->AddNormalProgress(progress.progress());
}

void AppNetworkHandler::LaunchSocket() {
  AppFlowManager::Instance().Session.OnTry();
  core::IPlatformAPI& platform = core::Reg::PlatformAPI();
  WsClient::Instance().Launch(net::LoginHelper::GetUserToken(), NetworkSettings::Domain().UrlWs,
                              platform.GetAppId(), platform.GetHttpHeader());
}

void AppNetworkHandler::ReliableMsgSave() { WsClient::Instance().ReliableMsgSave(); }

void AppNetworkHandler::DoReconnect() {
  // No user is signed in if the server has refused the login.
  if (!net::LoginHelper::IsLogin(net::AuthType::None)) return AccountFlow::SignInAgain();
  AppFlowManager& flow = AppFlowManager::Instance();
  // A race counts as a session even if the server seems to have lost it, because a relaunch would
  // dispose the race.
  const bool hasSession = !flow.Session.IsLost() || race::GameFlowManager::Instance().InProgress();
  if (flow.IsEnterGame() && hasSession) {
    // Leaves the time alone while connected. Otherwise, if a connection opened at second 0 were
    // checked at second 300 and ended at second 305, it would seem to have lasted only 5 seconds.
    if (!WsClient::Instance().IsConnected()) flow.Session.OnTry();
    WsClient::Instance().InsureConnect();
  } else {
    core::Bus().Publish(core::EventReLaunch{});
  }
}

void AppNetworkHandler::ShowReConnectDialog(std::string_view messageTerm) {
  WsClient::Instance().Close();
  OfferReconnect([] { return !WsClient::Instance().IsConnected(); }, messageTerm);
}

// Keeps the first box, with its own message and `lasts`, and drops later offers while it is open.
// The closure passed to the box owns the time freeze, so the freeze lasts as long as the box keeps
// that closure.
void AppNetworkHandler::OfferReconnect(std::function<bool()> lasts, std::string_view messageTerm) {
  core::ProblemBox& box = AppFlowManager::Instance().ConnectionProblem;
  if (box.IsUnderWay()) return;
  core::CommonMsgDialogCtx ctx;
  ctx.Title = engine::Localise(messageTerm.empty() ? "label_connect_error" : "label_notice");
  ctx.Msg = engine::Localise(messageTerm.empty() ? "info_connect_error" : messageTerm);
  ctx.BtnTxtPositive = engine::Localise("button_retry");
  ctx.SortingOrder = core::CommonMsgDialogCtx::OrderAboveAll;
  ctx.PositiveAction = [] {
    WsClient::Instance().AllowReconnect();
    DoReconnect();
  };
  // Stops the game's time, so that the player does not lose a game while the box covers it.
  box.Begin(std::move(ctx), [freeze = std::make_shared<engine::TimeFreeze>(),
                             lasts = std::move(lasts)] { return lasts(); });
}

AppSyncHandler::AppSyncHandler() {
  WsClient::Instance().EventPullSeqFinish += Bind<&AppSyncHandler::AddTopicFinish>(this);
  WsClient::Instance().EventReceiveBytesMsg += Bind<&AppSyncHandler::AddEventFinish>(this);
}

// Without this, a relaunch would confirm nothing that an earlier launch had already confirmed,
// because the sets would still contain it.
void AppSyncHandler::OnInit() {
  EventSet.clear();
  TopicSet.clear();
}

void AppSyncHandler::AddTopicFinish(pb::TopicType topic) {
  if (!TopicSet.insert(topic).second) return;
  pb::LaunchTopicConfirmReq request;
  request.set_topic(topic);
  WsClient::Instance().SendEvent(WsClientEvents::LaunchReadyTopic, request);
  core::GameLogManager::Instance().Log(
      fmt::format("SyncFinish topicType => {}", pb::TopicType_Name(topic)), core::LogType::Log,
      core::LogOrigin::Socket);
}

void AppSyncHandler::AddEventFinish(const pb::GeneralMsgData& push) {
  if (!push.event().ends_with(SyncEventTag)) return;
  // Comes before the check for duplicates, because a reconnect brings events that are already in
  // the set, and they still prove that the server knows the session.
  AppFlowManager::Instance().Session.OnState();
  if (!EventSet.insert(push.event()).second) return;
  pb::LaunchEventConfirmReq request;
  request.add_eventname(push.event());
  WsClient::Instance().SendEvent(WsClientEvents::LaunchReadyEvent, request);
  core::GameLogManager::Instance().Log("SyncFinish event => " + push.event(), core::LogType::Log,
                                       core::LogOrigin::Socket);
}

void AppEnterHandler::LaunchLoadScene() {
  ui::SceneMag::Instance().LoadEngineMainScene([self = engine::Ref<AppEnterHandler>(this)] {
    if (self) self->LoadSceneComplete();
  });
}

// Goes on at once if there is no guide or Trigger returns false. Otherwise, the guide holds
// `enter` and the launch continues through it.
void AppEnterHandler::LoadSceneComplete() {
  auto* const guide = core::Context::FindService<progression::GuideManager>();
  const auto enter = [self = engine::Ref<AppEnterHandler>(this)] {
    if (self) self->HomeLaunchFlow();
  };
  if (!guide || !guide->Trigger(net::GuidePipelineType::PrivacyPolicy, 1, enter)) HomeLaunchFlow();
}

// The order sets the priority: an interrupted game comes before the first-time guide, and the
// guide before the camp. Only the camp branch ends the splash here.
void AppEnterHandler::HomeLaunchFlow() {
  race::GameRestoreControl& restore = race::GameFlowManager::Instance().Restore;
  auto* const guide = core::Context::FindService<progression::GuideManager>();
  if (restore.CanRestore()) {
    restore.DoRestore();
  } else if (!guide || !guide->Trigger(net::GuidePipelineType::FirstTimeGaming, 1)) {
    ui::SceneMag::Instance().LoadScene(ui::Scenes::c_Camp);
    PlatformSplash::Instance()->EndNormalLoading();
  }
}

}  // namespace racer::launch
