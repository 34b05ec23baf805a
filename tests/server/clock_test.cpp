/*
 * Checks that a player who was served while the clock ran 40 days ahead is left with no start
 * times in the future once it is set back. JoinAfter moves the clock, restarts the server and logs
 * the same player in, so each step works on what the one before has stored.
 */
#include "server/arena/arena.h"
#include "server/items.h"
#include "server/route.h"
#include "server/timers.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;

class ClockTest : public test::ServerTest {
 protected:
  test::ServerClient& JoinAfter(double days) {
    clients.clear();
    engine::Time::AdvanceManualClock(days * 86'400);
    Restart();
    test::ServerClient& client = Join();
    LoginStep::RunAll(client.player);
    return client;
  }
};

TEST_F(ClockTest, CorrectedClockLeavesNoFutureTimes) {
  Player& player = JoinAfter(0).player;
  Rewards won;
  AddReward(won, ResType::ArenaScore, 3000);
  ChangeBalances(player, won);
  Player& early = JoinAfter(40).player;
  // Read after the jump, when a season may already have ended and lowered the score. Going back
  // must not lower it again.
  const std::int64_t score = GetBalance(early, ResType::ArenaScore);
  Rewards spent;
  AddReward(spent, ResType::ArenaTicket, -GetBalance(early, ResType::ArenaTicket));
  ChangeBalances(early, spent);
  PushArena(early);

  const test::ServerClient& client = JoinAfter(-40);
  EXPECT_EQ(GetBalance(client.player, ResType::ArenaScore), score) << "must end only one season";
  const std::int64_t now = Timers::Now();
  EXPECT_LE(client.Get<IdleSync>("game.idle.v2.sync").claimtime(), now);
  EXPECT_LE(client.Get<ArenaSync>("game.arena.sync").ticketinfo().ticketcalts(), now);
  const auto tasks = client.Get<TaskSync>("event.task.sync");
  for (const TaskGroupSync& group : tasks.items()) {
    EXPECT_LE(group.starttime(), now) << group.taskgroupid();
  }
}

}  // namespace
}  // namespace racer::server
