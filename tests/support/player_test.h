#pragma once

#include <mutex>

#include "net/push/receive_push.h"
#include "support/engine_test.h"
#include "support/scripted_server.h"
#include "support/sign_in.h"

namespace racer::test {

// A signed-in player. The test acts as the server: it pushes messages and reads the game's
// requests, both as JSON.
class PlayerTest : public EngineTest {
 protected:
  using Requests = std::vector<std::string>;

  PlayerTest();
  ~PlayerTest() override;

  static void Push(std::string_view event, std::string_view json) { net::ReceivePush(event, json); }

  static void Refuse(std::string_view event, std::int32_t code = 402);

  // Waits until `count` requests have arrived since the last call, and returns them:
  // "athlete.rename {"athleteId":3,…}".
  Requests TakeRequests(std::size_t count);
  // Simulates a reconnect after which the server has nothing new to send.
  static void Reconnect();

 private:
  void Listen(ServerSession& session);

  std::mutex mutex;
  Requests requests;
  ScriptedServer server{{[this](ServerSession& session) { Listen(session); }}};
};

}  // namespace racer::test
