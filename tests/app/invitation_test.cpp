#include "app/played_game.h"
#include "core/dialog/common_msg_dialog.h"
#include "server/social/groups.h"
#include "server/world.h"
#include "social/team/team_handler.h"

namespace racer::app {
namespace {

// A friend wants him in his team while he is away.
void MakeInvitedPlayer(server::Player& player) {
  MakeSamplePlayer(player);
  server::Player& leader = *player.GetWorld().players.Find("200007");
  pb::GroupInfo wanted;
  wanted.set_grouptype(static_cast<int>(social::GroupType::Team));
  server::Group team(leader, wanted);
  team.Save();
  server::Invite(team, leader, player);
}

class InvitationTest : public PlayedGameTest {
 protected:
  InvitationTest() : PlayedGameTest(&MakeInvitedPlayer) {}

  static bool IsAsked() { return core::IsOpen<core::CommonMsgDialog>(); }
};

TEST_F(InvitationTest, IsAskedUntilItIsAnswered) {
  EXPECT_TRUE(Await(&IsAsked)) << "it was closed before";
  Restart(60);
  ASSERT_TRUE(Await(&IsAsked));
  Live(0.5);
  Tap("CommonMsgDialog/positiveBtn");
  EXPECT_TRUE(Await(&social::TeamHandler::IsInTeam));
  Restart(60);
  ASSERT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
  Live(3);
  EXPECT_FALSE(IsAsked());
}

}  // namespace
}  // namespace racer::app
