#pragma once

#include <mutex>

#include "net/push/receive_push.h"
#include "proto/event_catalogue.h"
#include "proto/message_json.h"
#include "support/engine_test.h"
#include "support/scripted_server.h"
#include "support/sign_in.h"

namespace racer::test {

// A player who is signed in, and a test that is his server: it pushes messages and reads what the
// game asks, both as JSON.
class PlayerTest : public EngineTest {
 protected:
  using Requests = std::vector<std::string>;

  PlayerTest() {
    SignIn();
    Connect(server.url);
    WaitFor([] { return net::WsClient::Instance().IsConnected(); });
  }
  ~PlayerTest() override {
    net::WsClient::Instance().Close();
    core::Context::GetPlayerCtx()->Dispose();
  }

  static void Push(std::string_view event, std::string_view json) { net::ReceivePush(event, json); }

  // So many requests since the last call: "athlete.rename {"athleteId":3,…}".
  Requests TakeRequests(std::size_t count) {
    WaitFor([&] {
      const std::lock_guard lock(mutex);
      return requests.size() >= count;
    });
    const std::lock_guard lock(mutex);
    return std::exchange(requests, {});
  }

 private:
  template <class Condition>
  static void WaitFor(Condition condition) {
    for (int i = 0; i < 5000 && !condition(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      net::WsClient::Instance().OnUpdate();
    }
    EXPECT_TRUE(condition());
  }
  void Listen(ServerSession& session) {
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
    } catch (const boost::system::system_error&) {
      // The player has left.
    }
  }

  std::mutex mutex;
  Requests requests;
  ScriptedServer server{{[this](ServerSession& session) { Listen(session); }}};
};

}  // namespace racer::test
