/*
 * Sends group lists and notifications to the client as JSON and checks the events for screens, the
 * stored members, the red dot for applications and the requests that the client makes in return.
 * The fixture subscribes to the group events and then logs the player in as a manager of clan "c".
 * Events are joined into one text, which tests fetch and clear, so both their number and their
 * order count. The player is user 7, and several results depend on whether a message concerns that
 * user.
 */
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/clan/clan_handler.h"
#include "social/groups/group.h"
#include "social/groups/group_db.h"
#include "social/social_test.h"
#include "social/team/team_handler.h"
#include "social/user/user_db.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::social {
namespace {

class GroupsClientTest : public SocialTest {
 protected:
  // Subscribes before the first sync, so the events of that sync are recorded too. Tests that are
  // not interested in them have to call TakeEvents first. The clan has the owner 1, the player 7
  // as manager and the ordinary member 9.
  GroupsClientTest() {
    auto& listener = groups.listener;
    listener.OnJoinedGroupAdded += engine::Bind<&GroupsClientTest::OnAdded>(this);
    listener.OnJoinedGroupDeleted += engine::Bind<&GroupsClientTest::OnDeleted>(this);
    listener.OnGroupInfoChanged += engine::Bind<&GroupsClientTest::OnChanged>(this);
    listener.OnGroupMemberAdded += engine::Bind<&GroupsClientTest::OnMemberAdded>(this);
    listener.OnGroupMemberDeleted += engine::Bind<&GroupsClientTest::OnMemberDeleted>(this);
    listener.OnGroupMemberChanged += engine::Bind<&GroupsClientTest::OnMemberChanged>(this);
    Sync(R"({"groupID": "c", "groupName": "Larks", "groupType": 2, "ownerUserID": "1",
             "memberCount": 3})",
         R"({"groupID": "c", "userInfo": {"userID": "1"}, "roleLevel": 1},
            {"groupID": "c", "userInfo": {"userID": "7"}, "roleLevel": 50},
            {"groupID": "c", "userInfo": {"userID": "9"}, "roleLevel": 99})");
  }

  // Both arguments are JSON that is inserted unchanged: info is one object, members a list without
  // its brackets. Doubled braces in the format stand for single ones in the result.
  static void Sync(std::string_view info, std::string_view members) {
    Push("topic.group.sync",
         fmt::format(R"({{"groupList": [{{"groupInfo": {}, "memberList": [{}]}}]}})", info,
                     members));
  }
  static void PushTips(std::int32_t type, std::string_view message, std::string_view json) {
    Notify("group.notification", type, message, json);
  }
  // Returns the events that screens have received since the last call.
  std::string TakeEvents() { return std::exchange(events, ""); }

  Group& groups = core::Context::Services<SocialController>().group;

 private:
  void OnAdded(const LocalGroup& group) { events += "+" + group.GroupID; }
  void OnDeleted(const LocalGroup& group) { events += "-" + group.GroupID; }
  // The member count is appended, so "~c4" means that clan "c" has changed and now has 4 members.
  void OnChanged(const LocalGroup& group) {
    events += fmt::format("~{}{}", group.GroupID, group.MemberCount);
  }
  // Member events look like group events. They can be told apart because the groups have letters
  // as ids and the users have digits.
  void OnMemberAdded(const LocalGroupMember& member) { events += "+" + member.UserID; }
  void OnMemberDeleted(const LocalGroupMember& member) { events += "-" + member.UserID; }
  void OnMemberChanged(const LocalGroupMember& member) { events += "~" + member.UserID; }

  std::string events;
};

TEST_F(GroupsClientTest, SyncReportsOnlyChanges) {
  EXPECT_EQ(TakeEvents(), "+c+1+7+9");
  // The role level 50 from the fixture's list stands for a manager, 1 for the owner and 99 for an
  // ordinary member.
  EXPECT_EQ(ClanHandler::GetMemberRole("7"), GroupRole::GroupManager);
  Sync(R"({"groupID": "c", "groupName": "Larks", "groupType": 2, "ownerUserID": "1",
           "memberCount": 3})",
       R"({"groupID": "c", "userInfo": {"userID": "1"}, "roleLevel": 1},
          {"groupID": "c", "userInfo": {"userID": "7"}, "roleLevel": 99},
          {"groupID": "c", "userInfo": {"userID": "7"}, "roleLevel": 99},
          {"groupID": "c", "userInfo": {"userID": "8"}, "roleLevel": 99})");
  // User 8 is new, 9 is gone and 7 has a new role. User 1 and the clan itself are the same as
  // before, so they raise nothing.
  EXPECT_EQ(TakeEvents(), "+8-9~7") << "must count a repeated member once";
  Push("group.joined.list", R"({"ErrCode": 500})");
  EXPECT_TRUE(ClanHandler::IsInClan()) << "must ignore a failed list";
  // Unlike the failed answer before, this one has no error code, so the empty list counts: the
  // player is in no group any more. One event for the clan is enough, but its members must be
  // removed from the database as well.
  Push("group.joined.list", "{}");
  EXPECT_EQ(TakeEvents(), "-c");
  EXPECT_EQ(GroupDB::GetGroupMemberCount("c"), 0u);
}

TEST_F(GroupsClientTest, NotificationsAddAndRemoveMembers) {
  TakeEvents();
  PushTips(Constant::MemberEnterNotification, "MemberEnterTips",
           R"({"groupID": "c", "groupType": 2,
           "entrantUser": {"groupID": "c", "userInfo": {"userID": "8"}, "roleLevel": 99}})");
  // The notification contains no member count. The client has to raise its own from 3 to 4, and
  // lower it to 2 after the next one.
  EXPECT_EQ(TakeEvents(), "+8~c4");
  PushTips(Constant::MemberKickedNotification, "MemberKickedTips",
           R"({"groupID": "c", "kickedUserList": ["8", "9"]})");
  EXPECT_EQ(TakeEvents(), "-8-9~c2");
  PushTips(Constant::MemberKickedNotification, "MemberKickedTips",
           R"({"groupID": "c", "kickedUserList": ["1", "7"]})");
  // The player is among those kicked, so the whole clan goes. There is no separate event for user
  // 1 or for a new count.
  EXPECT_EQ(TakeEvents(), "-c");
  PushTips(Constant::GroupInfoSetNotification, "GroupInfoSetTips", "{}");
  EXPECT_EQ(TakeEvents(), "") << "must ignore a group without an id";
  // The entrant's record need not repeat the id of the group.
  PushTips(Constant::MemberEnterNotification, "MemberEnterTips",
           R"({"groupID": "d", "groupType": 2,
           "entrantUser": {"userInfo": {"userID": "7"}, "roleLevel": 99}})");
  // The client does not know group "d" and has just learnt that the player is in it, so it must
  // ask for the list of joined groups.
  EXPECT_NE(AwaitRequest("group.joined.list"), "");
}

TEST_F(GroupsClientTest, RedDotShowsPendingApplications) {
  const auto isLit = [] {
    return core::Context::Services<ui::RedDotManager>().GetDotNum(
               ui::RedDotConst::HomeClanApplication) > 0;
  };
  // The first gap takes the applicant's user id, the second the result: 0 for an open application,
  // 1 for an accepted one. The other braces are doubled because this text is a format.
  constexpr const char* Asked = R"({{"groupRequest": {{"userInfo": {{"userID": "{}"}},
      "groupInfo": {{"groupID": "c", "groupType": 2}}, "handleResult": {}}}}})";
  PushTips(Constant::JoinGroupApplicationNotification, "JoinGroupApplicationTips",
           fmt::format(Asked, "7", 0));
  EXPECT_FALSE(isLit()) << "must ignore the player's own request";
  PushTips(Constant::JoinGroupApplicationNotification, "JoinGroupApplicationTips",
           fmt::format(Asked, "5", 0));
  EXPECT_TRUE(isLit());
  PushTips(Constant::GroupApplicationAcceptedNotification, "GroupApplicationRespTips",
           fmt::format(Asked, "5", 1));
  EXPECT_FALSE(isLit());
  // Lights the dot once more. The application of user 6 is never answered, so what puts the dot
  // out is the player's own departure.
  PushTips(Constant::JoinGroupApplicationNotification, "JoinGroupApplicationTips",
           fmt::format(Asked, "6", 0));
  PushTips(Constant::MemberQuitNotification, "MemberQuitTips",
           R"({"groupID": "c", "userID": "7"})");
  EXPECT_FALSE(isLit()) << "must go out after the player has lost the clan";
}

TEST_F(GroupsClientTest, InvitingFriendCreatesTeam) {
  // The player has no team yet, so this must found one. The friend goes into the list of initial
  // members and needs no separate invitation.
  TeamHandler::InviteUserToGroup("9");
  const std::string founded = AwaitRequest("group.create");
  EXPECT_NE(founded.find("Player 7's Team"), std::string::npos) << founded;
  EXPECT_NE(founded.find(R"("InitMemberList":[{"UserID":"9")"), std::string::npos) << founded;
  // The new team belongs to user 1 and not to the player, who therefore may not invite at first.
  PushTips(Constant::GroupCreatedNotification, "GroupCreatedTips",
           R"({"group": {"groupID": "t", "groupType": 1, "ownerUserID": "1"}})");
  EXPECT_FALSE(TeamHandler::InviteUserToGroup("9")) << "only the leader may invite";
  // With the switch on, other members may invite as well. As the team exists now, the request must
  // be an invitation and not another foundation.
  PushTips(Constant::GroupInviteSwitchNotification, "GroupSwitchTips",
           R"({"groupID": "t", "switch": 1})");
  EXPECT_TRUE(TeamHandler::InviteUserToGroup("9"));
  EXPECT_NE(AwaitRequest("group.invite.users"), "");
}

// User 811 is neither a friend nor a member of the clan, so the notification is the only source of
// the name.
TEST_F(GroupsClientTest, InvitationProvidesNameOfInviter) {
  PushTips(Constant::GroupBeInvitedNotification, "BeInvitedToGroupTips",
           R"({"group": {"groupID": "t", "groupType": 1},
           "fromUser": {"userID": "811", "nickname": "Ann"}})");
  EXPECT_EQ(UserDB::GetUserInfo("811").GetDisplayName(), "Ann");
}

}  // namespace
}  // namespace racer::social
