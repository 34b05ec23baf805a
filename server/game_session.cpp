#include "server/game_session.h"

#include <algorithm>

#include "engine/base/failure.h"
#include "engine/base/log.h"
#include "engine/loop/time.h"
#include "proto/config.pb.h"
#include "proto/launch.pb.h"
#include "server/numbered_pushes.h"
#include "server/player.h"
#include "server/route.h"
#include "server/world.h"

namespace racer::server {

using namespace server_api_params;

namespace {

constexpr int ListTopics = 1001, PullTopics = 1002, PushRecord = 2001, KickOut = 42, ServerTime = 7;

const Route confirmTables(
    Events::LaunchReadyConfig, +[](Player& player, const LaunchConfigConfirmReq& request) {
      player.session->ConfirmTables(request);
    });
// Bookkeeping of the client that asks for no answer.
const Route confirmTopic(
    Events::LaunchReadyTopic, +[](Player&) {});
const Route confirmEvent(
    Events::LaunchReadyEvent, +[](Player&) {});

}  // namespace

GameSession::GameSession(Player& player, std::function<void(std::string)> send)
    : player(player), world(player.GetWorld()), send(std::move(send)) {
  if (player.session) player.session->SendKick();
  player.session = this;
}

GameSession::~GameSession() {
  if (player.session == this) player.session = nullptr;
}

void GameSession::Send(const Resp& response) { send(response.SerializeAsString()); }

void GameSession::SendRecord(const GeneralMsgData& record) {
  Resp response;
  response.set_identifier(PushRecord);
  *response.mutable_pushdata() = record;
  Send(response);
}

void GameSession::Begin() {
  Resp clock;
  clock.set_identifier(ServerTime);
  clock.mutable_syncservertimeresp()->set_timestamp(engine::Time::UtcMilliseconds() / 1000);
  Send(clock);
  LoginStep::RunAll(player);
  SendTopics(nullptr);
  AnnounceAssets();
  Announce();
}

void GameSession::AnnounceAssets() {
  if (world.assets.data_size() > 0) player.Push(Events::HotUpdate, world.assets);
}

void GameSession::Announce() {
  ConfigControllerPush push;
  push.set_controllerversion("1");
  for (const auto& [name, table] : world.tables) {
    ConfigMetaEntry& entry = *push.add_configmetas();
    entry.set_key(name);
    ConfigMeta& meta = *entry.mutable_value();
    meta.set_modelname(name);
    meta.set_latestversion(table.version);
    meta.set_minversion(1);
    meta.set_downloadurl(world.baseUrl + "/tables/" + name);
    meta.set_priority(table.priority);
    unconfirmed.insert(name);
  }
  player.Push(Events::ConfigReceive, push);
  if (unconfirmed.empty()) FinishLaunch();
}

void GameSession::ConfirmTables(const LaunchConfigConfirmReq& request) {
  for (const std::string& name : request.modelname()) unconfirmed.erase(name);
  if (unconfirmed.empty()) FinishLaunch();
}

void GameSession::FinishLaunch() {
  if (std::exchange(isLaunched, true)) return;
  LaunchProgressResp progress;
  progress.set_progress(100);
  player.Push(Events::LaunchProgress, progress);
  player.PushBytes("launch.done");
}

void GameSession::SendKick() {
  Resp kick;
  kick.set_identifier(KickOut);
  Send(kick);
}

void GameSession::SendTopics(const google::protobuf::RepeatedField<int>* wanted) {
  Resp response;
  response.set_identifier(ListTopics);
  response.mutable_maxandminseqresp();
  for (const auto& [topic, range] : NumberedPushes(player).GetTopics()) {
    if (wanted && std::find(wanted->begin(), wanted->end(), topic) == wanted->end()) continue;
    auto& entry = *response.mutable_maxandminseqresp()->add_convmaxandminseq();
    entry.set_key(topic);
    entry.mutable_value()->set_maxseq(range.last);
    entry.mutable_value()->set_minseq(range.forgotten);
  }
  Send(response);
}

void GameSession::SendPulled(const PullMsgBySeqListReq& request) {
  Resp response;
  response.set_identifier(PullTopics);
  auto& answer = *response.mutable_pullmsgbyseqlistresp();
  NumberedPushes kept(player);
  for (const auto& wanted : request.topicseqlist()) {
    auto& entry = *answer.add_topicmsgdatalist();
    entry.set_key(wanted.key());
    const auto& numbers = wanted.value().seqlist();
    for (const std::uint32_t number : numbers) {
      if (const auto record = kept.Find(wanted.key(), number))
        *entry.mutable_value()->add_msgdatalist() = *record;
    }
    // None is left: the game goes on behind them.
    if (entry.value().msgdatalist().empty() && !numbers.empty()) {
      entry.mutable_value()->set_needsync(1);
      entry.mutable_value()->set_lastseqid(*std::max_element(numbers.begin(), numbers.end()));
    }
  }
  Send(response);
}

void GameSession::Receive(std::string_view frame) {
  Req request;
  if (!request.ParseFromArray(frame.data(), static_cast<int>(frame.size()))) {
    engine::LogWarning("The local server got a frame that it cannot read");
    return;
  }
  if (request.has_maxandminseqreq()) SendTopics(&request.maxandminseqreq().topiclist());
  if (request.has_pullmsgbyseqlistreq()) SendPulled(request.pullmsgbyseqlistreq());
  if (request.has_sendmsgreq()) Handle(request.sendmsgreq());
}

// One feature's failure ends neither the connection nor the server.
void GameSession::Handle(const SendMsgReq& request) {
  world.Note(request.event());
  const Route::Action* action = Route::Find(request.event());
  if (!action) {
    engine::LogWarning(fmt::format("The local server does not know \"{}\"", request.event()));
    return;
  }
  engine::Guard(request.event(), [&] {
    if (!(*action)(player, request.data())) {
      engine::LogWarning(fmt::format("The local server cannot read \"{}\"", request.event()));
    }
  });
}

}  // namespace racer::server
