/*
 * Plays two copies of the game against one local server to check what players do together:
 * friendship and chat, clans and teams, and visits at home. The first test of each pair starts the
 * server, enters the game and launches its disabled partner in another process, handing over the
 * server's address and its own user id in environment variables. From then on the two take turns,
 * each waiting until the other's last step arrives through the server. The first game finally
 * waits for the process and checks its exit status.
 */
#include <sys/wait.h>

#include <thread>

#include "app/sample_player.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/base/log.h"
#include "engine/host/device.h"
#include "home/hub/hub_manager.h"
#include "home/room/sub_scene_home_hub.h"
#include "home/visits/visitor_home_info_dialog.h"
#include "launch/account/network_settings.h"
#include "launch/flow/app_flow_manager.h"
#include "net/account/login_helper.h"
#include "roster/athletes/athlete.h"
#include "server/local_server.h"
#include "server/progression/guides.h"
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_db_util.h"
#include "social/chat/chat_screens.h"
#include "social/chat/conversation_handler.h"
#include "social/clan/clan_handler.h"
#include "social/friends/friend.h"
#include "social/groups/group.h"
#include "social/groups/group_db.h"
#include "social/team/team_handler.h"
#include "social/user/user_db.h"
#include "support/engine_test.h"
#include "support/other_process.h"
#include "ui/loading/scene_mag.h"

namespace racer::app {
namespace {

using social::ChatConst;

constexpr int Bench = 334;
constexpr const char *ServerName = "RACER_TEST_SERVER", *FriendName = "RACER_TEST_FRIEND";

// Two games on one server, each in its own process. The second game runs one of the disabled tests.
class TwoGamesTest : public test::EngineTest {
 protected:
  // Logs out, so that the next test in this process does not start with this player.
  ~TwoGamesTest() override { core::Bus().Publish(launch::EventLogout{}); }

  static server::ServerOptions GetOptions() {
    return {.dataFolder = engine::Device::GetDataFolder() / "server",
            .welcome = &server::FinishGuides};
  }
  bool Enter(const std::string& url) {
    // The old user has to be forgotten and the address set before the first scene loads, as the
    // game signs in from there.
    net::LoginHelper::ForgetUser();
    AcceptTerms();
    launch::NetworkSettings::SetDomain(launch::DomainData::Of(url));
    engine::Scene::Instance().Load("First");
    return WaitFor([] {
      return launch::AppFlowManager::Instance().IsEnterGame() &&
             ui::SceneMag::Instance().GetCurrent();
    });
  }

  static pid_t Start(const char* name, const std::string& url) {
    // The new process inherits the environment, so both variables are set before it starts. The
    // user id exists only after Enter has succeeded.
    setenv(ServerName, url.c_str(), 1);
    setenv(FriendName, net::LoginHelper::GetUserId().c_str(), 1);
    return test::StartOtherTest(name);
  }

  static void Write(const std::string& to, const std::string& text) {
    social::MsgStruct message;
    message.Content = text;
    core::Context::Services<social::SocialController>().Integration.SendNormalMessage(
        message, to, ChatConst::SingleChatType);
  }
  static bool HasRead(const std::string& from, const std::string& text) {
    const auto messages = social::ChatDbUtil::GetMessageList(from, ChatConst::SingleChatType, 1, 0);
    // Looks at a single message and compares its sender too, so a message of one's own does not
    // count.
    return !messages.empty() && messages[0].SendID == from && messages[0].Content == text;
  }

  static social::Group& Groups() {
    return core::Context::Services<social::SocialController>().group;
  }
  static std::string GetClanId() {
    const auto clan = social::ClanHandler::GetLocalClan();
    // Empty while the player is in no clan; the tests use this to wait for the clan's creation.
    return clan ? clan->GroupID : "";
  }
  static void WriteToClan(const std::string& text, const std::string& mentioned = {}) {
    social::MsgStruct message;
    message.Content = text;
    // Without a mentioned user, the message carries no mention at all.
    if (!mentioned.empty()) message.AtElem.emplace().AtUserList = {mentioned};
    core::Context::Services<social::SocialController>().Integration.SendNormalMessage(
        message, GetClanId(), ChatConst::ClanChatType);
  }
  // Returns the id of the message; empty if it is not in the chat.
  static std::string FindInClan(const std::string& text) {
    for (const social::MsgStruct& message :
         social::ChatDbUtil::GetMessageList(GetClanId(), ChatConst::ClanChatType, 9, 0)) {
      if (message.Content == text) return message.ClientMsgID;
    }
    return "";
  }
  static std::size_t CountTeam() { return social::TeamHandler::GetLocalTeamMembers().size(); }
  void AwaitEnd(pid_t other) {
    // WNOHANG makes waitpid return 0 while the process runs, so this game keeps running frames and
    // can answer the other one. The check of status comes first because a process can be waited
    // for only once. A normal exit with code 0 gives 0, one with code 1 gives 256, and if the time
    // runs out the -1 remains and fails the check.
    int status = -1;  // until the process has ended
    WaitFor([&] { return status >= 0 || waitpid(other, &status, WNOHANG) == other; });
    EXPECT_EQ(status, 0);
  }
};

TEST_F(TwoGamesTest, PlayersBecomeFriendsAndChat) {
  const server::LocalServer server(GetOptions());
  ASSERT_TRUE(Enter(server.GetHttpUrl()));
  const pid_t other = Start("TwoGamesTest.DISABLED_SecondPlayerWritesFirst", server.GetHttpUrl());
  std::vector<social::LocalFriendRequest> requests;
  // From here on, failures do not end the test, so that AwaitEnd is reached and the server
  // outlives the other process.
  EXPECT_TRUE(WaitFor([&] {
    requests = social::FriendDB::GetActiveApplicationList();
    return !requests.empty();
  }));
  if (!requests.empty()) {
    const std::string friendId = requests[0].FromUserID;
    core::Context::Services<social::Friend>().OptFriendApplication(
        friendId, social::Constant::AcceptApplication);
    EXPECT_TRUE(WaitFor([&] { return HasRead(friendId, "Hi! 你好 👋"); }));
    const auto unread = [&] {
      // The conversation exists only once a message has arrived, so this must not be called
      // before.
      return social::ConversationDBUtil::GetLocalConversation("single_" + friendId)->UnreadCount;
    };
    EXPECT_EQ(unread(), 1);
    core::Open<social::ChatDialog>(
        social::ChatDialogCtx{{}, "", friendId, "", ChatConst::SingleChatType});
    // Opening the chat must mark the message as read.
    EXPECT_EQ(unread(), 0);
    // The second player waits for this answer before it ends.
    Write(friendId, "Let's race!");
  }
  AwaitEnd(other);
}

TEST_F(TwoGamesTest, DISABLED_SecondPlayerWritesFirst) {
  const char *url = std::getenv(ServerName), *friendId = std::getenv(FriendName);
  // Skips when disabled tests are run directly, without the first game and its variables.
  if (!url || !friendId) GTEST_SKIP() << "only runs as part of the test above";
  ASSERT_TRUE(Enter(url));
  core::Context::Services<social::Friend>().AddFriend(friendId);
  // Becomes true only after the first player has accepted the request. Until then, no message is
  // written.
  ASSERT_TRUE(WaitFor([&] { return social::FriendDB::IsFriend(friendId); }));
  Write(friendId, "Hi! 你好 👋");
  EXPECT_TRUE(WaitFor([&] { return HasRead(friendId, "Let's race!"); }));
}

// After the clan is set up, the steps depend on each other: the request to join, acceptance, the
// manager role, "Ahoy!", the mention, the revocation, the invitation to a team and the removal
// from the clan. Changing one side's order leaves the other waiting.
TEST_F(TwoGamesTest, PlayersMeetInAClanAndTeamUp) {
  const server::LocalServer server(GetOptions());
  ASSERT_TRUE(Enter(server.GetHttpUrl()));
  const std::string badge = social::ClanManager::GetConfig().ClanAvatar.front().Avatar;
  pb::GroupInfo clan;
  clan.set_groupname("Mud Larks");
  clan.set_faceurl(badge);
  clan.set_grouptype(2);
  Groups().CreateGroup(clan);
  ASSERT_TRUE(WaitFor([&] { return !GetClanId().empty(); }));
  pb::GroupInfoForSet rules;
  rules.set_groupid(GetClanId());
  rules.set_groupname("Mud Larks");
  rules.set_faceurl(badge);
  // Makes joining need approval. The other game starts only after this rule has come back from the
  // server, as it might otherwise get in without the request that this test waits for.
  rules.mutable_needverification()->set_value(1);
  Groups().SetGroupInfo(rules);
  ASSERT_TRUE(WaitFor([] { return social::ClanHandler::GetLocalClan()->NeedVerification == 1; }));

  const pid_t other = Start("TwoGamesTest.DISABLED_SecondPlayerJoins", server.GetHttpUrl());
  const auto getRequests = [] {
    return social::GroupDB::GetAdminGroupApplicationByGroupID(GetClanId(), true);
  };
  EXPECT_TRUE(WaitFor([&] { return !getRequests().empty(); }));
  if (!getRequests().empty()) {
    const std::string friendId = getRequests()[0].UserID;
    Groups().ProcessGroupApplication(GetClanId(), friendId, social::Constant::AcceptApplication);
    // The role can be given only to a member, so the membership is awaited first.
    EXPECT_TRUE(WaitFor([&] { return social::GroupDB::IsGroupMember(GetClanId(), friendId); }));
    Groups().SetGroupMemberInfo(GetClanId(), friendId, social::GroupRole::GroupManager);
    EXPECT_TRUE(WaitFor([] { return !FindInClan("Ahoy!").empty(); }));
    WriteToClan("@You Not so loud!", friendId);
    EXPECT_TRUE(WaitFor([] { return FindInClan("Ahoy!").empty(); }))
        << "must disappear once it is revoked";
    EXPECT_TRUE(social::TeamHandler::InviteUserToGroup(friendId));
    EXPECT_TRUE(WaitFor([] { return CountTeam() == 2; }));
    // Being removed is what the second player waits for last.
    Groups().KickGroupUser(GetClanId(), {friendId});
  }
  AwaitEnd(other);
}

TEST_F(TwoGamesTest, DISABLED_SecondPlayerJoins) {
  const char* url = std::getenv(ServerName);
  if (!url) GTEST_SKIP() << "only runs as part of the test above";
  ASSERT_TRUE(Enter(url));
  // Joins whatever clans the search returns; the server is new, so only the first player's clan
  // can be among them.
  struct Finder : engine::Tracked {
    void OnFound(social::GroupType, const social::Group::Groups& found) {
      for (const social::LocalGroup& clan : found) Groups().JoinGroup(clan.GroupID);
    }
  } finder;
  // Bound before the search, so that the answer cannot be missed. Part of the name in lower case
  // has to find "Mud Larks".
  Groups().listener.OnGroupSearchResp += engine::Bind<&Finder::OnFound>(&finder);
  Groups().SearchGroup("mud la", social::GroupType::Clan);
  // Waits for the role instead of the membership, which covers both the acceptance and the
  // promotion.
  ASSERT_TRUE(WaitFor([] {
    return social::ClanHandler::GetMemberRole(net::LoginHelper::GetUserId()) ==
           social::GroupRole::GroupManager;
  }));
  WriteToClan("Ahoy!");
  EXPECT_TRUE(WaitFor([] {
    const auto chat = social::ConversationDBUtil::GetLocalConversation("group_" + GetClanId());
    // The conversation may not exist yet, hence the check for null.
    return chat && chat->GroupAtType == social::AtConstant::AtMe;
  }));
  // Revoked only after the mention has arrived, which shows that the first player has already seen
  // the message.
  core::Context::Services<social::SocialController>().Integration.SendRevokeMsg(
      FindInClan("Ahoy!"), GetClanId(), ChatConst::ClanChatType);
  ASSERT_TRUE(WaitFor([] { return core::IsOpen<core::CommonMsgDialog>(); }))
      << "must show the invitation";
  // Accepts the invitation to the team.
  core::FindOpen<core::CommonMsgDialog>()->OnPositiveBtnClick();
  EXPECT_TRUE(WaitFor([] { return CountTeam() == 2; }));
  EXPECT_TRUE(WaitFor([] { return !social::ClanHandler::IsInClan(); }));
}

TEST_F(TwoGamesTest, PlayerVisitsAndLikesOtherHome) {
  const server::LocalServer server(GetOptions());
  ASSERT_TRUE(Enter(server.GetHttpUrl()));
  const std::int32_t athlete =
      core::Context::Services<roster::Athlete>().AthleteInfoDict.begin()->first;
  // Saved before the other game starts, so that the visitor finds the athlete at the bench.
  core::Context::Services<home::HubManager>().SaveAthletePlay({athlete, 1, Bench});
  const pid_t other = Start("TwoGamesTest.DISABLED_SecondPlayerVisits", server.GetHttpUrl());
  EXPECT_TRUE(WaitFor([] {
    // The like arrives as a change to this player's own user info, so no request is needed here.
    return social::UserDBCache::GetUserInfoEx(net::LoginHelper::GetUserId()).PraiseNum == 1;
  }));
  AwaitEnd(other);
}

TEST_F(TwoGamesTest, DISABLED_SecondPlayerVisits) {
  const char *url = std::getenv(ServerName), *friendId = std::getenv(FriendName);
  if (!url || !friendId) GTEST_SKIP() << "only runs as part of the test above";
  ASSERT_TRUE(Enter(url));
  core::Context::Services<home::HubManager>().LoadOtherLayout(friendId);
  ASSERT_TRUE(WaitFor([] { return core::IsOpen<home::VisitorHomeInfoDialog>(); }));
  const home::HubData& room = *home::SubSceneHomeHub::Instance()->GetDataFetcher().HubData;
  // Fatal, because the next line reads the first entry. One entry with the id of the bench proves
  // that the layout shown is the first player's.
  ASSERT_EQ(room.AthletePlayDict.size(), 1u);
  EXPECT_EQ(room.AthletePlayDict.begin()->second.InteractId, Bench);
  core::FindOpen<home::VisitorHomeInfoDialog>()
      ->GetComponentInChildren<home::HomeInfoItem>()
      ->OnLike();
  // Nothing on the screen tells when the like is out, so the process stays alive for 30 frames,
  // with a short pause after each for the network's threads.
  for (int frame = 0; frame < 30; ++frame) {  // until the like has been sent
    RunFrames(1);
    test::WaitForOtherThreads(std::chrono::milliseconds(1));
  }
}

}  // namespace
}  // namespace racer::app
