#pragma once

#include <mutex>

#include "net/push/receive_push.h"
#include "support/engine_test.h"
#include "support/scripted_server.h"
#include "support/sign_in.h"

namespace racer::test {

// A player who is signed in, and a test that is his server: it pushes messages and reads what the
// game asks, both as JSON.
class PlayerTest : public EngineTest {
 protected:
  using Requests = std::vector<std::string>;

  PlayerTest();
  ~PlayerTest() override;

  static void Push(std::string_view event, std::string_view json) { net::ReceivePush(event, json); }

  static void Refuse(std::string_view event, std::int32_t code = 402);

  // So many requests since the last call: "athlete.rename {"athleteId":3,…}".
  Requests TakeRequests(std::size_t count);
  // The connection breaks; the next one brings nothing new.
  static void LoseAndComeBack();

 private:
  void Listen(ServerSession& session);

  std::mutex mutex;
  Requests requests;
  ScriptedServer server{{[this](ServerSession& session) { Listen(session); }}};
};

}  // namespace racer::test
