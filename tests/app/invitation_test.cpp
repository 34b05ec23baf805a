#include "app/played_game.h"
#include "core/dialog/common_msg_dialog.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "net/account/login_helper.h"
#include "server/social/groups.h"
#include "server/world.h"
#include "social/team/team_handler.h"
#include "support/raw_client.h"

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
  static std::string GetToast() {
    const auto* const toast = core::FindOpenNamed("TipsDialog");
    return toast ? toast->GetObject().Find("label")->GetComponent<engine::Text>()->GetText() : "";
  }
  // What happens to his team while this game is closed; another one tells the server.
  void LoseTeam() {
    test::RawClient other(server->GetHttpUrl(), net::LoginHelper::GetUserToken());
    other.Enter();
    pb::QuitGroupReq quit;
    quit.set_groupid(social::TeamHandler::GetLocalTeam()->GroupID);
    other.Send("group.quit", quit);
    other.Await<pb::TipsComm>("group.notification");
  }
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

  LoseTeam();
  Restart(60);
  EXPECT_TRUE(Await([] { return ui::HomeUI::InsHome() && GetToast() != ""; }, 60));
  EXPECT_EQ(GetToast(), engine::Localise("tip_group_left"));
}

}  // namespace
}  // namespace racer::app
