#pragma once

#include <mutex>

#include "core/events/event_bus.h"
#include "core/kits/time_kit.h"
#include "core/services/player_services.h"
#include "net/db/db.h"
#include "net/push/push_msg_controller.h"
#include "net/push/receive_push.h"
#include "net/ws/ws_client.h"
#include "proto/event_catalogue.h"
#include "proto/message_json.h"
#include "support/engine_test.h"
#include "support/finished_guides.h"
#include "support/scripted_server.h"

namespace racer::test {

// Signs a player in, who is past all guides, at that address of the main socket.
inline void SignIn(const std::string& socketUrl) {
  engine::SceneObject& bus = engine::SceneObject::Create("bus");
  bus.AddComponent<core::EventBusObj>().MyEventBus = &bus.AddComponent<core::EngineEventBus>();
  core::TimeKit::SetupServerTimeGetter(&core::TimeKit::GetCurrentUnixTimeStamp);
  net::DB::New("7");
  net::PushMsgController::Instance().OnInit();
  core::PlayerServices::Startup();
  FinishGuides();
  net::WsClient::Instance().Launch("token", socketUrl, "1", "");
}

// A player who is signed in, and a test that is his server: it pushes messages and reads what the
// game asks, both as JSON.
class PlayerTest : public EngineTest {
 protected:
  using Requests = std::vector<std::string>;

  PlayerTest() {
    SignIn(server.url);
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
