/*
 * Runs the game's socket client against a scripted server, so requests really cross a socket and
 * end up as text in `requests`. Listen appends to that list on the server's side and TakeRequests
 * empties it, both under `mutex`. The constructor signs in first, then connects and waits until
 * the socket is open.
 */
#include "support/player_test.h"

#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "net/push/push_msg_controller.h"
#include "proto/event_catalogue.h"
#include "proto/message_json.h"
#include "support/other_threads.h"

namespace racer::test {
namespace {

template <class Condition>
void AwaitSocket(Condition condition) {
  // Gives up after 5000 rounds of at least 1 ms, so a condition that stays false fails the test
  // after 5 seconds or more instead of hanging it.
  for (int i = 0; i < 5000 && !condition(); ++i) {
    test::WaitForOtherThreads(std::chrono::milliseconds(1));
    net::WsClient::Instance().OnUpdate();
  }
  EXPECT_TRUE(condition());
}

}  // namespace

PlayerTest::PlayerTest() {
  SignIn();
  Connect(server.url);
  AwaitSocket([] { return net::WsClient::Instance().IsConnected(); });
}
PlayerTest::~PlayerTest() {
  net::WsClient::Instance().Close();
  core::Context::GetPlayerCtx()->Dispose();
}

void PlayerTest::Refuse(std::string_view event, std::int32_t code) {
  pb::GeneralMsgData push;
  push.set_event(std::string(event));
  push.set_errcode(code);
  net::PushMsgController::Instance().HandlePushMsg(push);
}

// Leaves the socket open and only raises the two events.
void PlayerTest::Reconnect() {
  net::WsClient::Instance().EventConnectionLost.Raise();
  core::Bus().Publish(core::EventStateReceived{});
}

// `count` is a minimum: extra requests are returned too, and after a timeout the list may be
// shorter.
PlayerTest::Requests PlayerTest::TakeRequests(std::size_t count) {
  AwaitSocket([&] {
    const std::lock_guard lock(mutex);
    return requests.size() >= count;
  });
  const std::lock_guard lock(mutex);
  return std::exchange(requests, {});
}

void PlayerTest::Listen(ServerSession& session) {
  try {
    while (true) {
      pb::Req req;
      req.ParseFromString(session.Read());
      const std::string& event = req.sendmsgreq().event();
      const auto message = NewMessage(FindMainEvent(event)->request.value());
      if (message) message->ParseFromString(req.sendmsgreq().data());
      const std::lock_guard lock(mutex);
      requests.push_back(event + (message ? " " + ToJson(*message) : ""));
    }
  } catch (const ClientDisconnected&) {
  }
}

}  // namespace racer::test
