/*
 * Runs one game's connection to its player, from the first frames to the logout. Receive parses
 * each incoming frame and either answers it from the stored pushes or passes it through Handle and
 * Do to the event's Route. Pushes leave through SendPush and Write, unless they are held or
 * collected for world.varyPushes. At login, Begin announces the tables, and once ConfirmTables has
 * crossed off the last one, FinishLaunch reports the launch as done. player.session points to the
 * session in charge, and a session that has lost this place ignores what it receives.
 */
#include "server/game_session.h"

#include <algorithm>
#include <cmath>

#include "engine/base/failure.h"
#include "engine/loop/time.h"
#include "proto/config.pb.h"
#include "proto/launch.pb.h"
#include "server/invalid_requests.h"
#include "server/numbered_pushes.h"
#include "server/player.h"
#include "server/route.h"
#include "server/world.h"

namespace racer::server {

using namespace server_api_params;

namespace {

constexpr int ListTopics = 1001, PullTopics = 1002, PushMsg = 2001, LoggedOut = 42, ServerTime = 7;
// Missed pushes are sent in frames of about PartSize bytes. One answer has at most MaxParts frames.
// The game then requests the rest.
constexpr std::size_t PartSize = 1 << 20, MaxParts = 3;

const Route confirmTables(
    Events::LaunchReadyConfig, +[](Player& player, const LaunchConfigConfirmReq& request) {
      player.session->ConfirmTables(request);
    });
// Reports for the server's statistics, which need no answer.
const Route confirmTopic(
    Events::LaunchReadyTopic, +[](Player&) {});
const Route confirmEvent(
    Events::LaunchReadyEvent, +[](Player&) {});

// Returns the difference between the system clock and the time since the start. It changes only if
// the system clock is set. All times that games have received are then wrong, so clockWatch sends
// everything again.
double GetClockLead() {
  return static_cast<double>(engine::Time::UtcMilliseconds()) / 1000 - engine::Time::SinceStart();
}
const StartStep clockWatch(+[](World& world) {
  // Shared, because the timer's function outlives this step and must find the last value again at
  // each run.
  const auto lead = std::make_shared<double>(GetClockLead());
  world.timers.Every(1, [&world, lead] {
    constexpr double Noticeable = 2;
    // Compares with the previous run only, so one jump is handled once: if the clock is set 3600
    // seconds ahead, this run sees a difference of 3600 and the next about 0.
    const double before = std::exchange(*lead, GetClockLead());
    if (std::abs(*lead - before) < Noticeable) return;
    for (Player* player : world.players.GetConnected()) player->session->SendEverything();
  });
});

}  // namespace

GameSession::GameSession(Player& player, std::function<void(std::string)> send,
                         std::function<void()> end)
    : player(player), world(player.GetWorld()), send(std::move(send)), end(std::move(end)) {
  // The old session must go before the new one takes its place, because KickOut sets
  // player.session to null.
  if (player.session) player.session->KickOut();
  player.session = this;
}

GameSession::~GameSession() {
  // A newer session may already have taken over, and its pointer must stay.
  if (player.session == this) player.session = nullptr;
}

void GameSession::Send(const Resp& response) {
  if (!sendsNothing) send(response.SerializeAsString());
}

void GameSession::Hold(bool value) {
  isHeld = value;
  if (isHeld) return;
  // Empties the list before sending, and isHeld is already false, so SendPush does not put these
  // pushes back into it.
  for (const GeneralMsgData& push : std::exchange(held, {})) SendPush(push);
}

void GameSession::SendPush(const GeneralMsgData& push) {
  // Set even if the push is held, so that Handle does not add a refusal to an answer that is still
  // waiting.
  hasPushed = true;
  if (isHeld) return held.push_back(push);
  player.tasksRestUntil = 0;
  if (!world.varyPushes) return Write(push);
  // Within a running PushFor, the push joins that batch. Otherwise this call makes a batch of one,
  // without a reason.
  PushFor({}, [&] { collected.push_back(push); });
}

// Calls can be nested. Only the outermost one hands over what was collected, with its own reason,
// so that everything pushed by one request or login reaches varyPushes together.
void GameSession::PushFor(const PushReason& reason, const std::function<void()>& action) {
  const bool isPart = std::exchange(isPushing, true);
  action();
  isPushing = isPart;
  if (!isPart && !collected.empty()) world.varyPushes(*this, reason, std::exchange(collected, {}));
}

void GameSession::Write(const GeneralMsgData& push) {
  Resp response;
  response.set_identifier(PushMsg);
  *response.mutable_pushdata() = push;
  Send(response);
  if (world.answersTwice) Send(response);
}

void GameSession::Begin(bool isReturn) {
  Resp clock;
  clock.set_identifier(ServerTime);
  clock.mutable_syncservertimeresp()->set_timestamp(engine::Time::UtcMilliseconds() / 1000);
  Send(clock);
  // Topics go out through Send at once, so they can overtake the pushes that are collected here
  // until the end.
  PushFor({isReturn ? PushReason::Return : PushReason::Arrival}, [&] {
    LoginStep::RunAll(player);
    SendTopics(nullptr);
    AnnounceAssets();
    Announce();
  });
}

void GameSession::SendEverything() {
  // Otherwise FinishLaunch would return early and the game would not hear that the repeated launch
  // is done.
  isLaunched = false;
  Begin();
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
  // Without tables there is nothing to confirm, so the launch must end here.
  if (unconfirmed.empty()) FinishLaunch();
}

void GameSession::ConfirmTables(const LaunchConfigConfirmReq& request) {
  for (const std::string& name : request.modelname()) unconfirmed.erase(name);
  if (unconfirmed.empty()) FinishLaunch();
}

void GameSession::FinishLaunch() {
  // The session is checked first, so a replaced session does not mark itself as launched. The
  // exchange lets repeated confirmations pass without a second report.
  if (player.session != this || std::exchange(isLaunched, true)) return;
  LaunchProgressResp progress;
  progress.set_progress(100);
  player.Push(Events::LaunchProgress, progress);
  player.Push(Events::LaunchDataDone);
}

void GameSession::KickOut() {
  Resp kick;
  kick.set_identifier(LoggedOut);
  Send(kick);
  // Cleared before end(), and after the logout frame has been sent. From here on, Receive drops
  // this session's frames.
  player.session = nullptr;
  end();
}

void GameSession::SendTopics(const google::protobuf::RepeatedField<int>* wanted) {
  Resp response;
  response.set_identifier(ListTopics);
  // Creates the list even if no topic is added, so that the game can recognize the answer.
  response.mutable_maxandminseqresp();
  for (const auto& [id, topic] : NumberedPushes(player).GetTopics()) {
    if (wanted && std::ranges::find(*wanted, id) == wanted->end()) continue;
    auto& entry = *response.mutable_maxandminseqresp()->add_convmaxandminseq();
    entry.set_key(id);
    entry.mutable_value()->set_maxseq(topic.last);
    entry.mutable_value()->set_minseq(topic.GetForgotten());
  }
  Send(response);
}

void GameSession::SendPulled(const PullMsgBySeqListReq& request) {
  // Looks up only numbers that are stored, and each number only once, because a modified client may
  // request millions of numbers.
  std::map<int, WantedPushes> topics;
  // A copy, so looking up a topic without pushes below adds an empty entry here and not to the
  // stored ones.
  auto there = NumberedPushes(player).GetTopics();
  for (const auto& entry : request.topicseqlist()) {
    if (!TopicType_IsValid(entry.key())) continue;
    WantedPushes& wanted = topics[entry.key()];
    const std::set<std::uint32_t>& kept = there[entry.key()].kept;
    for (const std::uint32_t number : entry.value().seqlist()) {
      wanted.last = std::max(wanted.last, number);
      if (kept.contains(number)) wanted.numbers.insert(number);
    }
  }
  for (auto& [topic, wanted] : topics) {
    // If none of the requested pushes is still stored, sends the pushes that follow them.
    const std::set<std::uint32_t>& kept = there[topic].kept;
    // For example, if 5, 6 and 7 are stored and 2 and 3 were requested, last is 3 and all three
    // are sent. If 9 was requested, nothing follows, and SendPushes tells the game to go on after
    // 9.
    if (wanted.numbers.empty() && wanted.last > 0)
      wanted.numbers = {kept.upper_bound(wanted.last), kept.end()};
    SendPushes(topic, wanted);
  }
}

void GameSession::SendPushes(int topic, const WantedPushes& wanted) {
  NumberedPushes kept(player);
  std::vector<MsgDataList> parts(1);
  std::size_t size = 0;
  for (const std::uint32_t number : wanted.numbers) {
    const auto push = kept.Find(topic, number);
    if (!push) continue;
    // The size is checked before a push is added, so a frame can exceed PartSize by its last push,
    // and a single huge push still gets through. With pushes of 600,000 bytes, each frame takes
    // two, and the answer ends after six.
    if (size > PartSize) {
      if (parts.size() == MaxParts) break;
      parts.emplace_back();
      size = 0;
    }
    size += push->data().size();
    *parts.back().add_msgdatalist() = *push;
  }
  // If there are no pushes to send, tells the game to continue after the last number that it
  // requested.
  if (parts[0].msgdatalist().empty() && wanted.last > 0) {
    parts[0].set_needsync(1);
    parts[0].set_lastseqid(wanted.last);
  }
  for (MsgDataList& part : parts) {
    Resp response;
    response.set_identifier(PullTopics);
    auto& entry = *response.mutable_pullmsgbyseqlistresp()->add_topicmsgdatalist();
    entry.set_key(topic);
    *entry.mutable_value() = std::move(part);
    Send(response);
  }
}

void GameSession::Receive(std::string_view frame) {
  // A session that was kicked out may still get frames, which must not act on the player.
  if (player.session != this || ignoresRequests) return;
  Req request;
  if (!request.ParseFromArray(frame.data(), static_cast<int>(frame.size()))) {
    return LogInvalidRequest("The local server received an unreadable frame");
  }
  // One frame may carry several kinds of requests, so these are separate checks and not
  // alternatives.
  if (request.has_maxandminseqreq()) SendTopics(&request.maxandminseqreq().topiclist());
  if (request.has_pullmsgbyseqlistreq()) SendPulled(request.pullmsgbyseqlistreq());
  if (!request.has_sendmsgreq()) return;
  PushFor({PushReason::Answer, &request.sendmsgreq()}, [&] { Handle(request.sendmsgreq()); });
}

// If a feature fails, the connection and the server go on, and the game receives a refusal. There
// is no refusal if something was pushed before the failure, because that may have been the answer.
void GameSession::Handle(const SendMsgReq& request) {
  world.Note(request.event());
  hasPushed = false;
  // With refusesAll, Do is skipped and nothing has been pushed, so the refusal below follows.
  if (!world.refusesAll && Do(request)) return;
  if (hasPushed || player.session != this) return;
  GeneralMsgData refusal;
  refusal.set_event(request.event());
  refusal.set_errcode(NotPossible);
  SendPush(refusal);
}

bool GameSession::Do(const SendMsgReq& request) {
  const Route::Action* action = Route::Find(request.event());
  if (!action) {
    LogInvalidRequest("Unknown request to the local server", request.event());
    return false;
  }
  // Starts as true, so that an action that fails with an exception is not also logged as
  // unreadable.
  bool isRead = true;
  const bool hasWorked =
      engine::Guard(request.event(), [&] { isRead = (*action)(player, request.data()); });
  if (!isRead) LogInvalidRequest("Unreadable request to the local server", request.event());
  return hasWorked && isRead;
}

}  // namespace racer::server
