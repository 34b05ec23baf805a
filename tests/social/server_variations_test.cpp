/*
 * Plays the part of a server that answers late, only confirms, refuses or describes changes in
 * another message, and checks that the social screens do not repeat requests needlessly and still
 * end in the right state. A test opens a dialog with Watch, presses buttons with Click, feeds
 * answers with Push, Notify or Refuse and compares the requests that TakeAll returns. TakeAll
 * empties the queue, so a comparison covers what was sent since the last one.
 */
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/kits/time_kit.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/widgets/list_view.h"
#include "net/push/resp_code.h"
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/clan/clan_screens.h"
#include "social/groups/group_db.h"
#include "social/hub/hub_screens.h"
#include "social/mail/mail_manager.h"
#include "social/mail/mail_screens.h"
#include "social/social_test.h"
#include "social/team/team_handler.h"
#include "social/team/team_screens.h"
#include "ui/widgets/animated_button.h"

namespace racer::social {
namespace {

// Other servers use the same messages, but not always like the local server. They may only confirm
// a request, and send its result later or in another message.
class ServerVariationsTest : public SocialTest {
 protected:
  ~ServerVariationsTest() override { core::Dialog<>::ClearAllDialogs(); }

  const core::Dialog<>& Watch(core::Dialog<>* dialog) {
    // Opening a dialog may send requests of its own. They are dropped here, so that the next
    // TakeAll shows only what the test causes.
    Run(1);
    TakeAll();
    return *dialog;
  }
  void Click(const engine::SceneObject& parent, std::string_view button) {
    parent.Find(button)->GetComponentInChildren<ui::AnimatedButton>()->onClick.Raise();
    Run(0.3);
  }
  static const engine::ListView& GetList(const core::Dialog<>& dialog) {
    return *dialog.GetComponentInChildren<engine::ListView>();
  }
  // Returns the events of all requests so far, except for reports.
  std::string TakeAll() {
    // This request is a marker: once it appears, everything sent earlier has been taken, so the
    // loop ends there and leaves it out. No test may use "last" as a group id.
    core::Context::Services<SocialController>().group.GetGroupInfo("last");
    std::string all;
    while (true) {
      for (const std::string& request : TakeRequests(1)) {
        if (request.find("\"last\"") != request.npos) return all;
        // A request is its event, a space and its JSON, so a request to join adds "group.join " to
        // the result.
        if (!request.starts_with("report")) all += request.substr(0, request.find(' ')) + ' ';
      }
    }
  }
  static void ExpectToast(const char* term) {
    const auto* const toast = core::FindOpenNamed("TipsDialog");
    ASSERT_TRUE(toast) << term;
    EXPECT_EQ(toast->GetObject().Find("label")->GetComponent<engine::Text>()->GetText(),
              engine::Localise(term));
    core::Close<core::TipsDialog>();
  }
};

constexpr const char* Team = R"({"groupID": "t", "groupType": 1, "ownerUserID": "7"})";

TEST_F(ServerVariationsTest, QuickInvitationsCreateOneTeam) {
  Push("topic.friend.sync", R"({"friendInfoList": [{"friendUser": {"userID": "1"}},
      {"friendUser": {"userID": "2"}}, {"friendUser": {"userID": "3"}}]})");
  Push("user.status.boot.sync", R"({"userWatchlist": [{"userID": "1", "onlineStatus": 1},
      {"userID": "2", "onlineStatus": 1}, {"userID": "3", "onlineStatus": 1}]})");
  const core::Dialog<>& hall = Watch(core::Open<TeamHallDialog>());
  const auto invite = [&](int row) { Click(*GetList(hall).FindRow(row), "inviteBtn"); };
  invite(0);
  invite(1);
  // The confirmation names no team, so the invitations pressed so far have to wait until the list
  // of joined groups brings one.
  Push("group.create", R"({"ErrCode": 200})");
  Run(2);
  invite(2);
  Click(hall.GetObject(), "createBtn");
  // Three invitations and the create button lead to a single group.create; the rest are reads of
  // the joined groups.
  EXPECT_EQ(TakeAll(), "group.create group.joined.list group.joined.list ");
  Push("group.joined.list", fmt::format(R"({{"GroupList": [{}]}})", Team));
  ExpectToast("team_invite");
  EXPECT_EQ(TakeAll(), "group.invite.users group.all.member.list ");
  Run(1);
  core::Close<core::TipsDialog>();

  // Repeats of an invitation without an answer are held back, so five presses send one request.
  for (int i = 0; i < 5; ++i) invite(2);
  EXPECT_EQ(TakeAll(), "group.invite.users ");
  Run(5);
  invite(2);
  Refuse("group.invite.users", net::RespCode::GroupIsFull);
  Run(1);
  ExpectToast("tip_group_join_refused");
}

TEST_F(ServerVariationsTest, RepeatedTapsSendOneJoinRequest) {
  LocalGroup clan;
  clan.GroupID = "c";
  const core::Dialog<>& card =
      Watch(core::Open<ClanJoinDetailDialog>(ClanJoinDetailDialogCtx{{}, clan}));
  for (int i = 0; i < 5; ++i) Click(card.GetObject(), "joinBtn");
  ExpectToast("label_friend_applied");
  EXPECT_EQ(TakeAll(), "group.join ");
  Refuse("group.join", net::RespCode::GroupIsFull);
  ExpectToast("tip_group_join_refused");
  // The refusal ends the wait for an answer, which had swallowed four of the five presses.
  Click(card.GetObject(), "joinBtn");
  EXPECT_EQ(TakeAll(), "group.join ") << "must allow another attempt";
}

TEST_F(ServerVariationsTest, AnsweredRequestCanBeRepeatedAtOnce) {
  auto& groups = core::Context::Services<SocialController>().group;
  groups.InviteUserToGroup("t", {"1"});
  // This answers the first invitation; without it, the second would be held back as a repeat.
  Notify("group.notification", Constant::GroupInviteRespNotification, "MemberBeInvitedToGroupTips",
         R"({"handleResult": -1})");
  groups.InviteUserToGroup("t", {"1"});
  EXPECT_EQ(TakeAll(), "group.invite.users group.invite.users ");

  // The player joins the team and leaves it again.
  groups.JoinGroup("t");
  Push("group.joined.list", fmt::format(R"({{"GroupList": [{}]}})", Team));
  // A list without groups means that the player is in none, so the earlier join request must no
  // longer block a new one.
  Push("group.joined.list", "{}");
  groups.JoinGroup("t");
  EXPECT_EQ(TakeAll(), "group.join group.all.member.list group.join ");
}

TEST_F(ServerVariationsTest, BareConfirmationTriggersReload) {
  Push("topic.group.sync", fmt::format(R"({{"groupList": [{{"groupInfo": {}, "memberList":
      [{{"userInfo": {{"userID": "7"}}}}]}}]}})",
                                       Team));
  const core::Dialog<>& hall = Watch(core::Open<TeamHallDialog>());
  Click(hall.GetObject(), "leaveBtn");
  Push("group.quit", R"({"CommonResp": {"ErrCode": 200}})");
  // A bare confirmation does not say what has changed, so the game has to fetch the groups again.
  EXPECT_EQ(TakeAll(), "group.quit group.joined.list group.all.member.list ");
  Push("group.joined.list", "{}");
  Run(0.1);
  EXPECT_FALSE(hall.GetObject().Find("leaveBtn")->IsActive());

  Push("topic.friend.sync", R"({"friendpManageRequestList":
      [{"fromUserID": "1"}, {"fromUserID": "2"}, {"fromUserID": "3"}]})");
  const core::Dialog<>& applicants = Watch(core::Open<FriendApplicationDialog>());
  for (const char* answer : {"acceptBtn", "refuseBtn"}) {
    Click(*GetList(applicants).FindRow(0), answer);
    Push("friend.response", R"({"CommonResp": {"ErrCode": 200}})");
    EXPECT_EQ(TakeAll(), "friend.response friend.list ");
    Push("friend.list", R"({"FriendInfoList": [{"friendUser": {"userID": "1"}}]})");
    Run(1);
  }
  // One accepted and one refused, each from row 0, leave one of three applications.
  EXPECT_EQ(GetList(applicants).GetCount(), 1);
}

TEST_F(ServerVariationsTest, MembersTabOfDissolvedClanStopsLoading) {
  LocalGroup clan;
  clan.GroupID = "c";
  const core::Dialog<>& card =
      Watch(core::Open<ClanJoinDetailDialog>(ClanJoinDetailDialogCtx{{}, clan}));
  // The refusal comes before the tab is opened, so the tab must not start to wait for a clan that
  // will send nothing.
  Refuse("group.info", net::RespCode::GroupIsGone);
  Click(card.GetObject(), "membersTab");
  EXPECT_FALSE(card.GetObject().Find("loadingPanel")->IsActive());
}

// A new clan, member or mail may arrive as a change.
TEST_F(ServerVariationsTest, ChangeOfUnknownItemAddsIt) {
  core::Open<ClanCreateDialog>();
  Run(1);
  Notify("group.notification", Constant::GroupInfoSetNotification, "GroupInfoSetTips",
         R"({"group": {"groupID": "c", "groupType": 2}})");
  Run(0.5);
  EXPECT_FALSE(core::IsOpen<ClanCreateDialog>());
  TakeAll();
  // User 9 is unknown, and the tip gives little more than an id, so the whole member list is
  // requested.
  Notify("group.notification", Constant::GroupMemberInfoSetNotification, "GroupMemberInfoSetTips",
         R"({"groupID": "c", "changedUser": {"userInfo": {"userID": "9"}}})");
  EXPECT_EQ(TakeAll(), "group.all.member.list ");

  const auto push = [](int id, int type, int status) {
    Push("mail.change",
         fmt::format(R"({{"opType": "Update", "mailItem": [{{"mailId": {}, "type": {},
        "status": {}, "receiverId": "all", "expireTime": {}}}]}})",
                     id, type, status, core::TimeKit::GetServerTime() + 1000));
  };
  const core::Dialog<>& box = Watch(core::Open<MailBoxDialog>());
  push(1, LocalMailModel::TextMail, LocalMailModel::Unread);
  push(2, LocalMailModel::RewardMail, LocalMailModel::Read);  // deleted earlier
  Run(0.1);
  // Only the text mail is added; an unknown reward mail that is already read is taken for a
  // deleted one.
  EXPECT_EQ(GetList(box).GetCount(), 1);
  // Neither press finds a reward, but only one of them sends a claim.
  for (int i = 0; i < 2; ++i) {
    Click(box.GetObject(), "collectAllBtn");
    ExpectToast("label_mail_no_reward");
  }
  EXPECT_EQ(TakeAll(), "mail.claim ");
}

TEST_F(ServerVariationsTest, DeletedMailToAllMayRemainOnServer) {
  const auto write = [](int id) {
    return fmt::format(
        R"({{"mailId": {}, "type": 1, "status": 1, "receiverId": "all", "expireTime": {}}})", id,
        core::TimeKit::GetServerTime() + 1000);
  };
  Push("mail.sync", fmt::format(R"({{"mailList": [{}, {}]}})", write(1), write(2)));
  const core::Dialog<>& box = Watch(core::Open<MailBoxDialog>());
  Click(box.GetObject(), "deleteAllReadBtn");
  Run(0.5);
  core::FindOpen<core::CommonMsgDialog>()->OnPositiveBtnClick();
  Run(0.5);
  EXPECT_EQ(TakeAll(), "mail.del.all ");
  // The server reports only mail 2 as deleted. Mail 1 stays unmentioned, which must not raise a
  // message in the following 11 seconds.
  Push("mail.change", fmt::format(R"({{"opType": "Delete", "mailItem": [{}]}})", write(2)));
  Run(11);
  EXPECT_FALSE(core::IsOpen<core::TipsDialog>());
}

}  // namespace
}  // namespace racer::social
