#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <deque>
#include <filesystem>

#include "engine/loop/time.h"
#include "server/game_session.h"
#include "server/local_server.h"
#include "server/player.h"
#include "server/world.h"

namespace racer::test {

// Simulates a connected game without a socket. The server handles each request during Send.
class ServerClient {
 public:
  explicit ServerClient(server::Player& player)
      : player(player), session(player, [this](std::string frame) { Receive(frame); }) {}

  void Send(const std::string& event) { Send(event, {}, false); }
  void Send(const std::string& event, const google::protobuf::Message& message) {
    Send(event, message.SerializeAsString(), true);
  }
  // Returns the events received since the last call, in order.
  std::vector<std::string> TakeEvents() {
    std::vector<std::string> events;
    for (const auto& push : TakePushes()) events.push_back(push.event());
    return events;
  }
  std::vector<server_api_params::GeneralMsgData> TakePushes() { return std::exchange(pushes, {}); }
  // Returns the last push of the event. Fails if there was none since the last TakeEvents.
  template <class Message>
  Message Get(const std::string& event) const {
    Message message;
    for (auto push = pushes.rbegin(); push != pushes.rend(); ++push) {
      if (push->event() != event) continue;
      EXPECT_TRUE(message.ParseFromString(push->data())) << event;
      return message;
    }
    ADD_FAILURE() << "there was no push " << event;
    return message;
  }
  // Returns the error code with which a request was refused; 0 if it was not.
  int GetRefusal(const std::string& event) const {
    for (const auto& push : pushes) {
      if (push.event() == event && push.errcode() >= 2) return push.errcode();
    }
    return 0;
  }

  server::Player& player;
  server::GameSession session;

 private:
  void Send(const std::string& event, std::string data, bool hasData) {
    server_api_params::Req request;
    request.mutable_sendmsgreq()->set_event(event);
    if (hasData) request.mutable_sendmsgreq()->set_data(std::move(data));
    session.Receive(request.SerializeAsString());
  }
  void Receive(const std::string& frame) {
    server_api_params::Resp response;
    ASSERT_TRUE(response.ParseFromString(frame));
    if (response.has_pushdata()) pushes.push_back(response.pushdata());
  }

  std::vector<server_api_params::GeneralMsgData> pushes;
};

// Runs the server's features on the test's thread, with a clock that only the test advances and a
// fixed random seed.
class ServerTest : public testing::Test {
 protected:
  ServerTest() {
    engine::Time::UseManualClock(1'767'225'600'000);  // 2026-01-01
    std::filesystem::remove_all(folder);
    Restart();
  }
  ~ServerTest() override {
    clients.clear();
    world.reset();
    std::filesystem::remove_all(folder);
    engine::Time::UseRealClock();
  }

  void Restart() {
    clients.clear();
    world.reset();
    world = std::make_unique<server::World>(server::ServerOptions{folder, 0, 1});
    server::StartStep::RunAll(*world);
  }
  // Connects a game. Games on the same device have the same player.
  ServerClient& Join(const std::string& device = "device") {
    server::Player* player = world->players.FindByDevice(device);
    return clients.emplace_back(player ? *player : world->players.Create(device));
  }
  void Advance(double seconds) {
    engine::Time::AdvanceManualClock(seconds);
    world->timers.Advance();
  }

  std::unique_ptr<server::World> world;
  std::deque<ServerClient> clients;

 private:
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("racer-world-" + std::to_string(getpid()));
};

}  // namespace racer::test
