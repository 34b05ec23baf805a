/*
 * Plays through invitations to a team and removals from it, and checks which messages the player
 * sees. The fixture's player starts with an invitation that came while the game was closed. In the
 * longer test, a raw client acts as the team's leader, and a second raw client with the player's
 * own token acts as another device. The game restarts between the steps, so that messages about
 * missed events can be told from messages that are repeated.
 */
#include "app/played_game.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "net/account/login_helper.h"
#include "server/social/groups.h"
#include "server/world.h"
#include "social/base/constant.h"
#include "social/groups/group_db.h"
#include "social/team/team_handler.h"
#include "support/raw_client.h"

namespace racer::app {
namespace {

// Prepares an invitation: a friend has invited the player to a team while the game was closed.
void MakeInvitedPlayer(server::Player& player) {
  MakeSamplePlayer(player);
  server::Player& leader = *player.GetWorld().players.Find("200007");
  pb::GroupInfo wanted;
  wanted.set_grouptype(static_cast<int>(social::GroupType::Team));
  server::Group team(leader, wanted);
  team.Save();
  server::Invite(team, leader, player);
}

// MakeInvitedPlayer runs on the server's side before the game shows anything, so the tests can
// wait for the dialog at once.
class InvitationTest : public PlayedGameTest {
 protected:
  InvitationTest() : PlayedGameTest(&MakeInvitedPlayer) {}

  static bool IsAsked() { return core::IsOpen<core::CommonMsgDialog>(); }
  // Returns an empty string if no toast is open, so a test can compare with "" to check that there
  // was no message.
  static std::string GetToast() {
    const auto* const toast = core::FindOpenNamed("TipsDialog");
    return toast ? toast->GetObject().Find("label")->GetComponent<engine::Text>()->GetText() : "";
  }
  void ComeBack() {
    Restart(60);
    ASSERT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
    RunFor(3);
  }
};

TEST_F(InvitationTest, IsShownUntilAnswered) {
  EXPECT_TRUE(Await(&IsAsked)) << "must show an invitation that arrived while the game was closed";
  Restart(60);
  ASSERT_TRUE(Await(&IsAsked));
  RunFor(0.5);
  Tap("CommonMsgDialog/positiveBtn");
  EXPECT_TRUE(Await(&social::TeamHandler::IsInTeam));
  ComeBack();
  EXPECT_FALSE(IsAsked());
}

// Players are notified only if someone else has removed them from the group.
TEST_F(InvitationTest, RemovedMemberIsNotifiedOnce) {
  ASSERT_TRUE(Await(&IsAsked));
  RunFor(0.5);
  Tap("CommonMsgDialog/negativeBtn");
  // Read while the game is signed in, because the other clients need the same server and the
  // player's identity later.
  const std::string url = server->GetHttpUrl(), token = net::LoginHelper::GetUserToken(),
                    userId = net::LoginHelper::GetUserId();
  test::RawClient leader(url, test::RawClient::SignIn(url, "leader"));
  leader.Enter();
  pb::CreateGroupReq wanted;
  wanted.mutable_groupinfo()->set_grouptype(static_cast<int>(social::GroupType::Team));
  wanted.mutable_groupinfo()->set_groupname("Larks");
  leader.Send("group.create", wanted);
  pb::TipsComm news;
  // Skips notifications of other types until the one that carries the new team arrives. Only its
  // detail can be parsed as GroupCreatedTips.
  while (news.tipstype() != social::Constant::GroupCreatedNotification)
    news = leader.Await<pb::TipsComm>("group.notification");
  pb::GroupCreatedTips created;
  created.ParseFromString(news.detail());
  const std::string team = created.group().groupid();
  const auto isIn = [&] { return social::GroupDB::GetJoinedGroup(team).has_value(); };
  const auto join = [&] {
    pb::InviteUserToGroupReq invite;
    invite.set_groupid(team);
    invite.add_inviteduseridlist(userId);
    leader.Send("group.invite.users", invite);
    ASSERT_TRUE(Await([] {
      if (!IsAsked()) core::Dialog<>::CloseAllDialogs();  // other dialogs may open first
      return IsAsked();
    }));
    RunFor(0.5);
    Tap("CommonMsgDialog/positiveBtn");
    ASSERT_TRUE(Await(isIn));
    // Removes a toast left from joining, so that GetToast later reads only what leaving causes.
    core::Close<core::TipsDialog>();
  };
  const auto kick = [&] {
    pb::KickGroupMemberReq request;
    request.set_groupid(team);
    request.add_kickeduseridlist(userId);
    leader.Send("group.kick.user", request);
  };

  join();
  kick();
  ASSERT_TRUE(Await([&] { return !isIn(); }));
  RunFor(0.5);
  EXPECT_EQ(GetToast(), engine::Localise("tip_group_left"));

  join();
  {
    test::RawClient other(url, token);  // the player's other device
    other.Enter();
    pb::QuitGroupReq quit;
    quit.set_groupid(team);
    other.Send("group.quit", quit);
    // Waits until the server has handled the departure; otherwise, the game could restart while
    // the player is still a member.
    other.Await<pb::TipsComm>("group.notification");
  }
  ComeBack();
  EXPECT_FALSE(isIn());
  EXPECT_EQ(GetToast(), "") << "must show no message if the player has left the team voluntarily";

  join();
  {
    test::RawClient other(url, token);
    other.Enter();
    kick();
    other.Await<pb::TipsComm>("group.notification");
  }
  ComeBack();
  EXPECT_EQ(GetToast(), engine::Localise("tip_group_left"));
  // The second restart checks that the notice from the first one is not shown again.
  ComeBack();
  EXPECT_EQ(GetToast(), "");
}

}  // namespace
}  // namespace racer::app
