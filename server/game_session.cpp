#include "server/game_session.h"

#include <boost/json.hpp>

#include "engine/base/log.h"
#include "engine/data/encoding.h"
#include "engine/loop/time.h"
#include "proto/config.pb.h"
#include "proto/launch.pb.h"
#include "proto/message_json.h"
#include "server/world.h"

namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

constexpr int ListTopics = 1001, PullTopics = 1002, PushRecord = 2001, KickOut = 42, ServerTime = 7;

std::map<std::string, Route::Action, std::less<>>& Routes() {
  static std::map<std::string, Route::Action, std::less<>> routes;
  return routes;
}

std::multimap<int, void (*)(GameSession&)>& LoginSteps() {
  static std::multimap<int, void (*)(GameSession&)> steps;
  return steps;
}

const Route confirmTables(
    "launch.config.confirm", +[](GameSession& session, const LaunchConfigConfirmReq& request) {
      session.ConfirmTables(request);
    });
// Bookkeeping of the client that asks for no answer.
const Route confirmTopic(
    "launch.topic.confirm", +[](GameSession&) {});
const Route confirmEvent(
    "launch.event.confirm", +[](GameSession&) {});

}  // namespace

void Route::Add(const char* event, Action action) { Routes()[event] = std::move(action); }

const Route::Action* Route::Find(const std::string& event) {
  const auto found = Routes().find(event);
  return found == Routes().end() ? nullptr : &found->second;
}

LoginStep::LoginStep(int order, void (*action)(GameSession&)) {
  LoginSteps().emplace(order, action);
}

void LoginStep::RunAll(GameSession& session) {
  for (const auto& [order, action] : LoginSteps()) action(session);
}

GameSession::GameSession(World& world, json::object& account, std::function<void(std::string)> send)
    : world(world), account(account), send(std::move(send)) {
  world.sessions.insert(this);
}

GameSession::~GameSession() { world.sessions.erase(this); }

json::object& GameSession::GetState(std::string_view feature) {
  json::value& state = account["state"].as_object()[feature];
  return state.is_object() ? state.get_object() : state.emplace_object();
}

void GameSession::Save() { world.accounts.Save(); }

std::string GameSession::GetUserId() const {
  return std::to_string(account.at("userId").as_int64());
}

std::string GameSession::GetToken() const { return std::string(account.at("token").as_string()); }

void GameSession::Send(const Resp& response) { send(response.SerializeAsString()); }

void GameSession::SendRecord(const GeneralMsgData& record) {
  Resp response;
  response.set_identifier(PushRecord);
  *response.mutable_pushdata() = record;
  Send(response);
}

void GameSession::Push(const std::string& event, const google::protobuf::Message& message,
                       int errCode, const std::string& errMsg) {
  GeneralMsgData record;
  record.set_event(event);
  record.set_data(message.SerializeAsString());
  record.set_errcode(errCode);
  record.set_errmsg(errMsg);
  SendRecord(record);
}

void GameSession::PushBytes(const std::string& event, std::string data) {
  GeneralMsgData record;
  record.set_event(event);
  record.set_data(std::move(data));
  SendRecord(record);
}

void GameSession::PushJson(const std::string& event, std::string_view messageType,
                           const json::value& data) {
  const auto message = NewMessage(messageType);
  if (!message) throw std::logic_error(fmt::format("There is no message {}", messageType));
  FromJson(json::serialize(data), *message);
  Push(event, *message);
}

void GameSession::PushNumbered(TopicType topic, const std::string& event, std::string data) {
  json::value& kept = GetState("topics")[std::to_string(topic)];
  json::array& records = kept.is_array() ? kept.get_array() : kept.emplace_array();
  GeneralMsgData record;
  record.set_event(event);
  record.set_topic(topic);
  record.set_seqid(static_cast<std::uint32_t>(records.size() + 1));
  record.set_data(std::move(data));
  records.push_back(json::string(engine::EncodeBase64(record.SerializeAsString())));
  Save();
  if (world.withheld > 0) {
    --world.withheld;
    return;
  }
  // Out of order: a record waits until the next one has gone.
  if (world.isReordering && record.seqid() % 2 == 1) return;
  SendRecord(record);
  if (world.isRepeating) SendRecord(record);
  if (world.isReordering && record.seqid() > 1) {
    GeneralMsgData earlier;
    earlier.ParseFromString(*engine::DecodeBase64(records[record.seqid() - 2].get_string()));
    SendRecord(earlier);
  }
}

void GameSession::Begin() {
  Resp clock;
  clock.set_identifier(ServerTime);
  clock.mutable_syncservertimeresp()->set_timestamp(engine::Time::UtcMilliseconds() / 1000);
  Send(clock);
  LoginStep::RunAll(*this);
  SendTopics(nullptr);
  AnnounceAssets();
  Announce();
}

void GameSession::AnnounceAssets() {
  if (world.assets.data_size() > 0) Push("game.asset.download", world.assets);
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
  Push("game.config.controller", push);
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
  Push("launch.progress.change", progress);
  PushBytes("launch.done");
}

void GameSession::SendKick() {
  Resp kick;
  kick.set_identifier(KickOut);
  Send(kick);
}

void GameSession::SendTopics(const google::protobuf::RepeatedField<int>* wanted) {
  Resp response;
  response.set_identifier(ListTopics);
  for (const auto& [topic, records] : GetState("topics")) {
    const int number = std::stoi(std::string(topic));
    if (wanted && std::find(wanted->begin(), wanted->end(), number) == wanted->end()) continue;
    auto& entry = *response.mutable_maxandminseqresp()->add_convmaxandminseq();
    entry.set_key(number);
    entry.mutable_value()->set_maxseq(static_cast<std::uint32_t>(records.get_array().size()));
  }
  response.mutable_maxandminseqresp();
  Send(response);
}

void GameSession::SendPulled(const PullMsgBySeqListReq& request) {
  Resp response;
  response.set_identifier(PullTopics);
  auto& answer = *response.mutable_pullmsgbyseqlistresp();
  for (const auto& wanted : request.topicseqlist()) {
    auto& entry = *answer.add_topicmsgdatalist();
    entry.set_key(wanted.key());
    const json::value* records = GetState("topics").if_contains(std::to_string(wanted.key()));
    for (const std::uint32_t number : wanted.value().seqlist()) {
      if (!records || number == 0 || number > records->get_array().size()) continue;
      entry.mutable_value()->add_msgdatalist()->ParseFromString(
          *engine::DecodeBase64(records->get_array()[number - 1].get_string()));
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

void GameSession::Handle(const SendMsgReq& request) {
  world.Note(request.event());
  const Route::Action* action = Route::Find(request.event());
  if (!action) {
    engine::LogWarning(fmt::format("The local server does not know \"{}\"", request.event()));
  } else if (!(*action)(*this, request.data())) {
    engine::LogWarning(fmt::format("The local server cannot read \"{}\"", request.event()));
  }
}

}  // namespace racer::server
