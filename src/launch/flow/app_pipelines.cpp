#include "launch/flow/app_pipelines.h"

#include "core/dialog/common_msg_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/platform/reg.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "engine/loop/engine.h"
#include "engine/task/load_ticket.h"
#include "engine/task/waits.h"
#include "launch/flow/app_flow_manager.h"
#include "launch/flow/app_instance.h"
#include "launch/update/fetch_updates.h"
#include "net/config/configurator.h"
#include "net/push/push_msg_controller.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "roster/athletes/athlete.h"

namespace racer::launch {

using engine::Bind;
using net::PushMsgController;
using net::WsClient;
using net::WsClientEvents;

AppPipelineVersion::AppPipelineVersion() {
  PushMsgController::Instance().AddHandler(WsClientEvents::LaunchVersion,
                                           Bind<&AppPipelineVersion::VersionCheck>(this));
}

std::string AppPipelineVersion::VersionCheckParseText(const std::string& textKey,
                                                      const std::string& defaultKey) {
  const std::string text = engine::Localise(textKey);
  return text.empty() ? engine::Localise(defaultKey) : text;
}

// Shows the server's notice about the app's version. The server sends the keys of the texts, so
// keys that begin with "version_check_" do not appear in the code.
void AppPipelineVersion::VersionCheck(const pb::LaunchCheckResp& check) {
  constexpr int OpensStore = 1;
  Done = false;
  core::CommonMsgDialogCtx ctx;
  ctx.Title = VersionCheckParseText(check.titlekey(), check.defaulttitlekey());
  ctx.Msg = VersionCheckParseText(check.tipkey(), check.defaulttipkey());
  ctx.BtnTxtPositive = engine::Localise(check.positivebtnkey());
  ctx.BtnTxtNegative = engine::Localise(check.negativebtnkey());
  // Uses a standard text if this version lacks the text of the button, because the player would be
  // stuck without a button.
  const bool isMeant = !check.positivebtnkey().empty() || ctx.BtnTxtNegative.empty();
  if (isMeant && ctx.BtnTxtPositive.empty()) ctx.BtnTxtPositive = engine::Localise("label_confirm");
  ctx.SortingOrder = core::CommonMsgDialogCtx::OrderAboveAll;
  ctx.PositiveAction = [self = engine::Ref<AppPipelineVersion>(this), check] {
    if (!self) return;
    if (check.closetype() == OpensStore) {
      self->VersionCheckQuitAction(check);
    } else {
      self->Done = true;
    }
  };
  ctx.NegativeAction = [] { engine::Engine::Instance().Quit(); };
  core::Open<core::CommonMsgDialog>(std::move(ctx));
}

// Opens the app store, and shows the notice again, because this version of the game must stay
// blocked.
void AppPipelineVersion::VersionCheckQuitAction(const pb::LaunchCheckResp& check) {
  core::Reg::PlatformAPI().RateUs();
  VersionCheck(check);
}

AppPipelineDataSync::AppPipelineDataSync() {
  PushMsgController::Instance().AddHandler(WsClientEvents::LaunchDataDone,
                                           Bind<&AppPipelineDataSync::EventEnterGame>(this));
  WsClient::Instance().EventReceiveBytesMsg += Bind<&AppPipelineDataSync::OnPush>(this);
  WsClient::Instance().EventConnectionLost += Bind<&AppPipelineDataSync::OnConnectionLost>(this);
}

// Waits longer after a stalled launch, because a busy server never completes the launch of a player
// who keeps relaunching.
void AppPipelineDataSync::OnInit() {
  stallTimeout = IsStalled() ? MaxStallTimeout : StallTimeout;
  AppPipeline::OnInit();
  ++losses;
  received.clear();
  net::Configurator::SetIsLaunching(true);
}

void AppPipelineDataSync::OfferRetry() {
  if (!IsStalled()) return;
  AppNetworkHandler::OfferReconnect([self = engine::Ref(this)] {
    return self && (self->IsStalled() || !WsClient::Instance().IsConnected());
  });
}

// Restarts the stall timer when a push shows progress: LaunchProgress, or the first push of each
// event. Later pushes of an event do not count, because some, such as chat messages, may arrive at
// any time.
void AppPipelineDataSync::OnPush(const pb::GeneralMsgData& push) {
  const bool isProgress = push.event() == std::string_view(WsClientEvents::LaunchProgress);
  if (received.insert(push.event()).second || isProgress) ResetStallTimer();
}

void AppPipelineDataSync::OnConnectionLost() {
  ++losses;
  if (Done) engine::StartTask(AwaitEnd());
}

// Waits after a reconnect until the server has sent the player's state. Some servers mark the end
// of the state only at the launch. The state therefore also counts as received when no push of a
// new kind has arrived for a while.
engine::Task<> AppPipelineDataSync::AwaitEnd() {
  constexpr double Pause = 5, Longest = 20;
  const engine::LoadTicket ticket(*this, losses);
  double back = engine::Time::SinceStart();
  received.clear();
  auto isOver = [this, &ticket, &back] {
    const double now = engine::Time::SinceStart();
    if (!WsClient::Instance().IsConnected()) back = now;
    return !ticket || (!received.empty() && now - lastPart > Pause) || now - back > Longest;
  };
  co_await engine::Until(isOver);
  if (ticket) core::Bus().Publish(core::EventStateReceived{.isComplete = IsStateComplete()});
}

bool AppPipelineDataSync::IsStateComplete() const {
  const auto* const team = core::Context::FindService<roster::Athlete>();
  return std::ranges::includes(received, completeState) &&
         !(team && team->IsUpgradeOutcomeUnknown());
}

void AppPipelineDataSync::EventEnterGame(const pb::GeneralMsgData&) {
  if (!std::exchange(Done, true)) RecordCompleteState();
  ++losses;
  net::Configurator::SetIsLaunching(false);
  core::Bus().Publish(core::EventStateReceived{.isComplete = IsStateComplete()});
}

// Remembers which events have brought the balances and the athletes at the launch. After a
// reconnect, the player's state counts as complete if these events have arrived again. Balances and
// athletes are enough, because they show whether a paid request has succeeded.
void AppPipelineDataSync::RecordCompleteState() {
  const std::string balances(WsClientEvents::BaseSync), changed(WsClientEvents::ItemBalance);
  completeState = {received.contains(balances) ? balances : changed,
                   std::string(WsClientEvents::AthSync)};
  std::erase_if(completeState,
                [this](const std::string& event) { return !received.contains(event); });
}

AppPipelineAssetHotUpdate::AppPipelineAssetHotUpdate()
    : fetchUpdates(std::make_unique<FetchUpdates>()) {
  fetchUpdates->HotUpdateStart = Bind<&AppPipelineAssetHotUpdate::HotUpdateStart>(this);
  fetchUpdates->HotUpdateComplete = Bind<&AppPipelineAssetHotUpdate::HotUpdateComplete>(this);
  fetchUpdates->BuildInfoDownload = Bind<&AppPipelineAssetHotUpdate::BuildInfoDownload>(this);
  fetchUpdates->RequiredDownload = Bind<&AppPipelineAssetHotUpdate::RequiredDownload>(this);
}

AppPipelineAssetHotUpdate::~AppPipelineAssetHotUpdate() = default;

void AppPipelineAssetHotUpdate::OnInit() {
  // If an update is still running, the new launch also waits for it.
  Done = !fetchUpdates->IsRunning();
  enterDownload = !fetchUpdates->DropFailed() && !Done;
}

void AppPipelineAssetHotUpdate::HotUpdateComplete() {
  if (enterDownload) {
    core::Bus().Publish(core::EventReLaunch{});
  } else {
    Done = true;
  }
}

namespace {

pb::ReportHotUpdateAsset ToUpdateAssetData(const engine::AssetVersions& versions) {
  pb::ReportHotUpdateAsset report;
  report.set_assetversion(versions.assetVersion);
  report.set_clientversion(versions.clientVersion);
  report.set_timestamp(versions.timestamp);
  return report;
}

// Closes the socket, because the download does not need it. Waits for the end of the frame, so that
// the report about the download is sent first.
engine::Task<> CloseAfterFrame() {
  co_await engine::EndOfFrame();
  WsClient::Instance().Close();
}

}  // namespace

void AppPipelineAssetHotUpdate::BuildInfoDownload(const engine::AssetVersions& versions) {
  enterDownload = true;
  WsClient::Instance().SendEvent(WsClientEvents::ReportHotUpdateDlBuild,
                                 ToUpdateAssetData(versions));
}

void AppPipelineAssetHotUpdate::RequiredDownload(const engine::AssetVersions& versions) {
  enterDownload = true;
  WsClient::Instance().SendEvent(WsClientEvents::ReportHotUpdateDlAsset,
                                 ToUpdateAssetData(versions));
  engine::StartTask(*AppInstance::Instance(), CloseAfterFrame());
}

void AppPipelineHandler::OnInit() {
  CancelPipelines();
  for (AppPipeline* pipeline : pipelines) pipeline->OnInit();
}

void AppPipelineHandler::CancelPipelines() {
  cancelTokenSource.request_stop();
  cancelTokenSource = std::stop_source(std::nostopstate);
}

bool AppPipelineHandler::AllPipelinesDone() const {
  return std::ranges::all_of(pipelines, [](const AppPipeline* p) { return p->Done; });
}

engine::Task<bool> AppPipelineHandler::ProcessPipelinesAsync() {
  CancelPipelines();
  cancelTokenSource = std::stop_source();
  const std::stop_token token = cancelTokenSource.get_token();
  dataSync.ResetStallTimer();
  auto isOver = [this, token] {
    // Stops the stall timer during a version notice or a download, because the launch is not
    // stalled then.
    if (!version.Done || !hotUpdate.Done) dataSync.ResetStallTimer();
    dataSync.OfferRetry();
    return token.stop_requested() || AllPipelinesDone();
  };
  co_await engine::Until(isOver);
  co_return !token.stop_requested();
}

}  // namespace racer::launch
