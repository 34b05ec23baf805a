/*
 * Sends a long random series of requests from three players to a test server and turns each
 * failure that the engine reports into a test failure. The fixture replaces the engine's failure
 * handler as long as it lives. The test gives the fuzzer texts that include real ids, keeps the
 * longest handling time for each event, and finally restarts the server and lets the same three
 * devices join again.
 */
#include <boost/json.hpp>

#include "engine/base/failure.h"
#include "proto/message_json.h"
#include "server/pace.h"
#include "server/scripted_players.h"
#include "server/social/friends.h"
#include "support/message_fuzzer.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

class RandomRequestTest : public test::ServerTest {
 protected:
  RandomRequestTest() {
    // The previous handler is kept and put back by the destructor, or later tests would report to
    // this lambda. ADD_FAILURE does not stop the test; it only makes HasFailure() true, which ends
    // the loop below.
    before = engine::SetFailureHandler([](std::string_view place, std::string_view what) {
      ADD_FAILURE() << place << ": " << what;
    });
  }
  ~RandomRequestTest() override { engine::SetFailureHandler(before); }

  // Text that is not a number counts as 0, so such a value of RACER_REQUESTS sends no requests at
  // all.
  static int GetSetting(const char* name, int other) {
    const char* const text = std::getenv(name);
    return text ? std::atoi(text) : other;
  }

  engine::FailureHandler before;
};

// Several players send random requests of all kinds. No feature may fail, no request may take long,
// and all players must still be there after a restart.
TEST_F(RandomRequestTest, RandomRequestsBreakNothing) {
  world->baseUrl = "http://127.0.0.1:1";
  std::vector<test::ServerClient*> players;
  std::vector<std::string> texts{"",
                                 "x",
                                 "1",
                                 "clan",
                                 "\U0001F98A",
                                 std::string(5000, 'x'),
                                 GetScriptedPlayers().front().userId,
                                 "local://avatar_animal_102"};
  for (const char* device : {"ann", "ben", "cem"}) {
    players.push_back(&Join(device));
    players.back()->session.Begin();
    texts.push_back(players.back()->player.GetUserId());
  }
  AskToBeFriends(players[0]->player, players[1]->player);
  AskToBeFriends(players[1]->player, players[0]->player);
  for (const char* id : {"1", "2", "3", "800101"}) texts.push_back(id);

  test::MessageFuzzer fuzzer(GetSetting("RACER_SEED", 1), texts);
  std::map<std::string, double> longest;
  const int count = GetSetting("RACER_REQUESTS", 6000);
  for (int i = 0; i < count && !HasFailure(); ++i) {
    test::ServerClient& client = *fuzzer.Choose(players);
    const auto start = GetWorkingTime();
    const auto [event, message] = fuzzer.MakeRequest();
    client.Send(event, *message);
    // The loop ends at the first failure, so this names the request during which it happened. The
    // text is cut because one string alone can have 5000 characters.
    if (HasFailure()) ADD_FAILURE() << event << " " << ToJson(*message).substr(0, 2000);
    const std::chrono::duration<double> time = GetWorkingTime() - start;
    double& most = longest[event];
    most = std::max(most, time.count());
    // A request of one player can cause pushes to the others, so all three are emptied each time.
    for (test::ServerClient* player : players) player->TakePushes();
    // With 6000 requests, the clock moves 120 times.
    if (i % 50 == 0) Advance(1);
  }
  for (const auto& [event, time] : longest) {
    if (std::getenv("RACER_REQUESTS") && time > 0.002)
      fmt::print("{:6.1f} ms {}\n", time * 1000, event);
    EXPECT_LT(time, 0.25) << event;
  }
  Restart();
  world->baseUrl = "http://127.0.0.1:1";
  for (const char* device : {"ann", "ben", "cem"}) Join(device).session.Begin();
}

}  // namespace
}  // namespace racer::server
