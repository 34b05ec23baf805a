#include "app/played_game.h"
#include "net/account/login_helper.h"
#include "server/progression/guides.h"
#include "server/timers.h"

namespace racer::app {
namespace {

class VisitorTest : public PlayedGameTest {
 protected:
  VisitorTest() : PlayedGameTest(&server::FinishGuides) {}
};

// After 100 days, the server has deleted the player, but the device still has the account.
TEST_F(VisitorTest, CanStartAgainAfterAccountWasDeleted) {
  const std::string userId = net::LoginHelper::GetUserId();
  server.reset();
  engine::Time::AdvanceManualClock(100.0 * server::Day);
  StartServer();
  Restart(60);
  EXPECT_TRUE(Await([] { return race::GameFlowManager::Instance().InProgress(); }))
      << "must start the first race";
  EXPECT_TRUE(IsConnected());
  EXPECT_EQ(net::LoginHelper::GetUserId(), userId);
}

}  // namespace
}  // namespace racer::app
