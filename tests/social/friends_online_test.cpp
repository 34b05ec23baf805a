/*
 * Runs the player's social screens against a server in the same process, with further simulated
 * players as friends, and checks what those screens show. Tests change the world in two ways: they
 * call server functions directly, or they let a friend's client send a request. Play then lets
 * time pass so that the changes can reach the player's screens. Toasts are shared state, so the
 * helper that checks one also closes it before the next is expected. While ignoresRequests is set,
 * the player's requests stay unanswered, and a refusal is delivered later by hand to check how the
 * screens recover.
 */
#include <deque>

#include "app/screen_faults.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/samples.h"
#include "engine/data/localisation.h"
#include "engine/text/text_input.h"
#include "engine/ui/popup.h"
#include "engine/widgets/list_view.h"
#include "server/items.h"
#include "server/mail/mails.h"
#include "server/player_data.h"
#include "server/route.h"
#include "server/social/friends.h"
#include "server/social/groups.h"
#include "server/world.h"
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/chat/chat_card.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_db_util.h"
#include "social/chat/chat_screens.h"
#include "social/chat/conversation_panel.h"
#include "social/clan/clan_hall.h"
#include "social/clan/clan_handler.h"
#include "social/clan/clan_screens.h"
#include "social/friends/friend.h"
#include "social/groups/group_db.h"
#include "social/hub/home_tab_social_dialog.h"
#include "social/hub/hub_screens.h"
#include "social/mail/mail_screens.h"
#include "social/team/team_hall_dialog.h"
#include "social/team/team_handler.h"
#include "social/team/team_screens.h"
#include "support/served_player_test.h"
#include "support/server_test.h"
#include "ui/widgets/animated_button.h"

namespace racer::social {
namespace {

using namespace server_api_params;

// The player's screens while friends are playing, too.
class FriendsOnlineTest : public test::ServedPlayerTest {
 protected:
  // Each test starts with these balances, which are booked straight on the server's player.
  // Friends get no such gift, so their trophies count up from what the test gives them.
  FriendsOnlineTest() {
    Give(GetServerPlayer(), core::ResType::GreenGem, 500);
    Give(GetServerPlayer(), core::ResType::PlayerExp, 5000);
    Play(0.1);
  }

  // Changes the balance on the server side, without a request from a client. It therefore works
  // for friends as well as for the player.
  void Give(server::Player& player, core::ResType item, int count) {
    server::Rewards gifts;
    server::AddReward(gifts, static_cast<int>(item), count);
    server::ChangeBalances(player, gifts);
  }
  // A friend who is online.
  test::ServerClient& AddOnlineFriend(const std::string& name) {
    // The account is created in the player's own world, so that the server functions can bring the
    // two together.
    auto& one = friends.emplace_back(GetServerPlayer().GetWorld().players.Create(name));
    NicknameChangeReq request;
    request.set_nickname(name);
    one.Send("user.update.name", request);
    // Asking in both directions makes the two friends without anyone having to answer an
    // application. A single request would leave an open application, as the one from "admirer"
    // does in a later test.
    server::AskToBeFriends(one.player, GetServerPlayer());
    server::AskToBeFriends(GetServerPlayer(), one.player);
    Play(0.1);
    return one;
  }
  // Creates a group directly on the server, with the owner as its first member. The local object
  // ends with this method, so callers keep the id and look the saved group up again with
  // server::Group::Find.
  static std::string Found(test::ServerClient& owner, GroupType type) {
    GroupInfo wanted;
    wanted.set_grouptype(static_cast<int>(type));
    wanted.set_groupname("Mud Larks");
    server::Group group(owner.player, wanted);
    group.Save();
    return group.info.groupid();
  }
  // The invitation goes through the inviter's client, as a real one would. The wait at the end
  // matters, because callers look for the question on the player's screen right afterwards.
  void Invite(test::ServerClient& inviter, const std::string& team) {
    InviteUserToGroupReq request;
    request.set_groupid(team);
    request.add_inviteduseridlist(GetServerPlayer().GetUserId());
    inviter.Send("group.invite.users", request);
    Play(0.2);
  }
  // Asks the server and not a screen, so it proves that the request has arrived there.
  static bool WasInvited(const test::ServerClient& one) {
    return !server::GetInvitations(one.player).empty();
  }

  // Returns an empty text if no toast is open. Tests use that to check that nothing has been
  // reported yet.
  static std::string GetToast() {
    const auto* const toast = core::FindOpenNamed("TipsDialog");
    return toast ? toast->GetObject().Find("label")->GetComponent<engine::Text>()->GetText() : "";
  }
  // Closes the toast after the comparison. Otherwise a later check for the same term could pass
  // because of the old toast.
  void ExpectToast(const char* term) {
    EXPECT_EQ(GetToast(), engine::Localise(term));
    core::Dialog<>::CloseDialog("TipsDialog");
  }
  // A hidden parent also counts as hidden. The name must exist somewhere in the screen, since the
  // result of Find is used without a check.
  static bool IsShown(const engine::Component& screen, std::string_view name) {
    return screen.GetObject().Find(name)->IsActiveInHierarchy();
  }
  // Hands the client an answer with an error code as if it had come from the server. The server
  // itself takes no part, so its state stays as it was. The answer is the serialised response, for
  // requests whose failure must be matched to a certain message.
  static void Refuse(std::string_view event, std::int32_t code, const std::string& answer = {}) {
    pb::GeneralMsgData push;
    push.set_data(answer);
    push.set_event(std::string(event));
    push.set_errcode(code);
    net::PushMsgController::Instance().HandlePushMsg(push);
  }

  // A deque, because AddOnlineFriend returns references that tests keep while they add more
  // friends. Appending to a deque leaves references to its elements valid, whereas a vector could
  // move them.
  std::deque<test::ServerClient> friends;
};

// Ann invites while another dialog covers the team screen, and Ben while the reopened team screen
// is in front. Both questions must appear and are declined. Then Ann invites twice more: the first
// acceptance comes too late because the team has filled up, the second succeeds.
TEST_F(FriendsOnlineTest, TeamScreenShowsInvitations) {
  test::ServerClient &ann = AddOnlineFriend("Annabel"), &ben = AddOnlineFriend("Benjamin");
  const std::string team = Found(ann, GroupType::Team);
  core::Open<TeamHallDialog>();
  core::Open<PlayerInfoDialog>(PlayerInfoContext{{}, ann.player.GetUserId()});
  Invite(ann, team);
  core::Dialog<>::CloseAllDialogs();  // as for a visit to another home
  core::Open<TeamHallDialog>();
  Play(0.5);
  Invite(ben, Found(ben, GroupType::Team));
  // The questions come one after the other, so declining the first must bring up the second within
  // the 0.2 seconds played here.
  for (int i = 0; i < 2; ++i) {
    const auto* const question = core::FindOpen<core::CommonMsgDialog>();
    ASSERT_TRUE(question) << "must show both invitations";
    TapOn(*question, "negativeBtn");
    Play(0.2);
  }
  // Fills Ann's team with new friends. The name contains the number of friends so far, so with Ann
  // and Ben present the first is "Friend 2" and no two share a name.
  const auto fill = [&] {
    auto group = server::Group::Find(ann.player.GetWorld(), team).value();
    while (!group.IsFull()) {
      server::Enter(group, AddOnlineFriend(fmt::format("Friend {}", friends.size())).player);
    }
  };
  // The refused attempt has to come first, since the player is in a team after the successful one.
  for (const char* toast : {"tip_group_join_refused", "tip_group_joined"}) {
    Invite(ann, team);
    const auto* const question = core::FindOpen<core::CommonMsgDialog>();
    ASSERT_TRUE(question) << toast;
    // The question must say who invites. Ben has invited the player as well, so a question left
    // over from him would fail here.
    EXPECT_TRUE(
        std::ranges::any_of(app::GetVisibleTexts(question->GetObject()),
                            [](const auto& words) { return words.find("Annabel") != words.npos; }));
    // The loop variable is a plain pointer, so it is turned into a string_view to compare the
    // characters and not the addresses.
    const bool isTooLate = toast == std::string_view("tip_group_join_refused");
    // The team fills up only after the question is open. The invitation was thus valid when it was
    // sent, and the server has to refuse the acceptance.
    if (isTooLate) fill();
    TapOn(*question, "positiveBtn");
    ExpectToast(toast);
    auto group = server::Group::Find(ann.player.GetWorld(), team);
    // Takes out the last friend that fill added, which frees one place for the second round.
    if (isTooLate) server::Leave(*group, friends.back().player);
  }
  EXPECT_TRUE(TeamHandler::IsInTeam());
}

// The player has no team at first, so the first invitation also has to found one.
TEST_F(FriendsOnlineTest, InvitesSeveralFriendsUntilTeamIsFull) {
  test::ServerClient &ann = AddOnlineFriend("Annabel"), &ben = AddOnlineFriend("Benjamin");
  const auto& hall = *core::Open<TeamHallDialog>();
  Play(0.5);
  const auto& list = *hall.GetComponentInChildren<TeamHallRecMemberPanel>()
                          ->GetComponentInChildren<engine::ListView>();
  ASSERT_EQ(list.GetCount(), 2);
  // Every row has a button of this name, so the click goes to the one inside the wanted row.
  // Tapping by name on the whole screen could not tell them apart.
  const auto invite = [&](int row) {
    list.FindRow(row)->Find("inviteBtn")->GetComponent<ui::AnimatedButton>()->onClick.Raise();
  };
  invite(0);
  // No time is played between the two clicks. The second invitation must not get lost while the
  // team is being founded for the first.
  invite(1);
  Play(0.5);
  EXPECT_TRUE(WasInvited(ann) && WasInvited(ben));
  ExpectToast("team_invite");
  auto team = server::Group::FindOf(GetServerPlayer(), GroupType::Team).value();
  while (!team.IsFull())
    server::Enter(team, AddOnlineFriend(fmt::format("Friend {}", friends.size())).player);
  Play(0.5);
  // The screen still offers the button although the team is full by now, and the player has to
  // learn the reason from a toast.
  invite(0);
  Play(0.5);
  ExpectToast("tip_group_join_refused");
}

// Trophies of a member change the data behind the open clan and team screens. A refresh must leave
// an open menu alone, unless the member it belongs to has gone.
TEST_F(FriendsOnlineTest, OpenMenusStayWhenMembersWinTrophies) {
  test::ServerClient& ann = AddOnlineFriend("Annabel");
  for (const GroupType type : {GroupType::Clan, GroupType::Team}) {
    GroupInfo wanted;
    wanted.set_grouptype(static_cast<int>(type));
    server::Group group(GetServerPlayer(), wanted);
    group.Save();
    server::Enter(group, ann.player);
  }
  // The groups were made on the server without the player's client taking part. Running the login
  // steps brings them to the client.
  server::LoginStep::RunAll(GetServerPlayer());
  Play(0.1);
  Show(R"(<Use template="clan/hall_within" name="hall"/>)");
  auto& clan = Find<ClanHallWithinV2>("hall");
  clan.Init();
  clan.ViewBase::Show();
  auto& clanMenu = Find<ClanMainBubble>("clanMainBubble");
  clanMenu.OnClickBubble();
  Give(ann.player, core::ResType::Trophy, 30);
  Play(0.3);
  EXPECT_TRUE(clanMenu.IsShowing());
  // Shows that the change has really reached the screen. Without this, the menu might be open just
  // because no refresh had happened. The sum is 30 because Ann's trophies are the only ones given
  // so far.
  EXPECT_EQ(Find<engine::Text>("sumScoreText").GetText(), "30");

  auto& team = *core::Open<TeamHallDialog>()->GetComponentInChildren<TeamHallSelfPanel>();
  Play(0.5);
  const auto& menu = *core::FindOpen<TeamHallDialog>()->GetObject().Find("bubbleObj");
  const auto& teamMenu = *menu.GetComponent<ui::TipsBubbleBase>();
  // Finds Ann's entry by user id, because the player is listed too and the menu has to belong to
  // the member who leaves later.
  for (TeamHallSelfMember* member : team.GetComponentsInChildren<TeamHallSelfMember>()) {
    if (member->GetUserId() == ann.player.GetUserId()) team.OnMemberClick(member);
  }
  Give(ann.player, core::ResType::Trophy, 30);
  Play(0.3);
  EXPECT_TRUE(teamMenu.IsShowing());
  auto group = server::Group::FindOf(ann.player, GroupType::Team);
  server::Leave(*group, ann.player);
  Play(0.3);
  EXPECT_FALSE(teamMenu.IsShowing()) << "must close when its member leaves";
}

// An answered applicant leaves the list at once, before the server has replied. A missing reply
// must not bring the applicant back, since the answer may still have been carried out. Only a
// definite refusal does.
TEST_F(FriendsOnlineTest, AnsweredApplicantReappearsOnlyOnFailure) {
  GroupInfo wanted;
  wanted.set_grouptype(static_cast<int>(GroupType::Clan));
  // With this setting, players who want to join have to apply first, which fills the list of the
  // dialog.
  wanted.set_needverification(1);
  server::Group clan(GetServerPlayer(), wanted);
  clan.Save();
  server::LoginStep::RunAll(GetServerPlayer());
  for (const char* name : {"Annabel", "Benjamin"})
    server::AskToJoin(clan, AddOnlineFriend(name).player, "");
  core::Dialog<>& dialog =
      *core::Open<ClanApplicationDialog>(ClanApplicationCtx{{}, clan.info.groupid()});
  Play(0.5);
  const auto& list = *dialog.GetComponentInChildren<engine::ListView>();
  ASSERT_EQ(list.GetCount(), 2);
  ignoresRequests = true;
  TapOn(dialog, "acceptBtn");
  // The clan's data arrives again while the acceptance is still unanswered. The refreshed list
  // must go on leaving out the applicant, so it stays at 1.
  clan.PushInfo();  // a member has won trophies
  Play(0.3);
  EXPECT_EQ(list.GetCount(), 1);
  // Long enough for the report of a missing answer, which another test in this file expects
  // between 5 and 11 seconds after the request.
  Play(11);
  EXPECT_EQ(list.GetCount(), 1);
  ExpectToast("tip_no_answer_yet");
  RefuseIgnoredRequest(server::Events::GroupApplicationResponse);
  EXPECT_EQ(list.GetCount(), 2);
  ExpectToast("unknown_error");
  TapOn(dialog, "acceptBtn");
  EXPECT_EQ(list.GetCount(), 1);
  // This time the server answers. The two members are the player, who owns the clan, and the
  // accepted applicant.
  EXPECT_EQ(GroupDB::GetGroupMemberCount(clan.info.groupid()), 2u);
}

// The friendship is ended from the other side while the card is open. The card must switch from
// chatting to applying without being reopened.
TEST_F(FriendsOnlineTest, CardOfFormerFriendOffersNoChat) {
  test::ServerClient& ann = AddOnlineFriend("Annabel");
  core::Dialog<>& card =
      *core::Open<PlayerInfoDialog>(PlayerInfoContext{{}, ann.player.GetUserId()});
  Play(0.5);
  EXPECT_TRUE(IsShown(card, "chatBtn"));
  DeleteFriendReq request;
  // Ann sends this request, so the friend to be deleted is the player.
  request.mutable_commid()->set_touserid(GetServerPlayer().GetUserId());
  ann.Send("friend.delete", request);
  Play(0.3);
  EXPECT_FALSE(IsShown(card, "chatBtn"));
  TapOn(card, "applyBtn");
  ExpectToast("label_friend_applied");
}

// A team's card in a chat can be resent after a failure. Members of the team can't join from it.
TEST_F(FriendsOnlineTest, TeamCardIsSharedOnceServerHasIt) {
  // The player needs both groups: the card advertises the team, but it is sent to the chat of the
  // clan.
  for (const GroupType type : {GroupType::Clan, GroupType::Team}) {
    GroupInfo wanted;
    wanted.set_grouptype(static_cast<int>(type));
    wanted.set_groupname("Mud Larks");
    server::Group(GetServerPlayer(), wanted).Save();
  }
  server::LoginStep::RunAll(GetServerPlayer());
  Play(0.1);
  const std::string clan = ClanHandler::GetLocalClan()->GroupID;
  core::Dialog<>& hall = *core::Open<TeamHallDialog>();
  Play(0.5);
  // Without an answer from the server, the screen must not claim success, so no toast may appear
  // yet.
  ignoresRequests = true;
  TapOn(hall, "shareBtn");
  EXPECT_EQ(GetToast(), "");
  MsgDataResp refused;
  // The message is stored locally before the server confirms it. The refusal must carry the id
  // that the client gave it, so that the right message is marked as failed.
  refused.set_clientmsgid(
      ChatDbUtil::GetMessageList(clan, ChatConst::ClanChatType, 1, 0).at(0).ClientMsgID);
  Refuse("chat.send", server::NotAllowed, refused.SerializeAsString());
  ExpectToast("group_mute_switch_on");
  ignoresRequests = false;
  core::Dialog<>& chat =
      *core::Open<ChatDialog>(ChatDialogCtx{{}, "Mud Larks", "", clan, ChatConst::ClanChatType});
  Play(1);
  EXPECT_FALSE(IsShown(chat, "joinBtn"));
  const auto* const card = chat.GetComponentInChildren<BattleTeamChatCard>();
  ASSERT_TRUE(card);
  EXPECT_TRUE(IsShown(*card, "resendBtn"));
  // The server answers again by now, so the second attempt succeeds and the button has to
  // disappear.
  TapOn(*card, "resendBtn");
  EXPECT_FALSE(IsShown(*card, "resendBtn"));
  chat.Close();
  // The team screen has stayed open below the chat. A share that the server answers reports
  // success.
  TapOn(hall, "shareBtn");
  ExpectToast("share_sucess");
}

// After a failure, the player sees the reason and the actual state, and can order again.
TEST_F(FriendsOnlineTest, FailedRequestsShowReasonAndCurrentState) {
  test::ServerClient &ann = AddOnlineFriend("Annabel"), &ben = AddOnlineFriend("Benjamin");
  // Leaves one open application for the friend.response order below.
  server::AskToBeFriends(GetServerPlayer().GetWorld().players.Create("admirer"), GetServerPlayer());
  // Returns the dialog so that it can wrap a call that opens one. Since it runs at every opening,
  // both screens that play compares in the end have had the same text typed in.
  const auto type = [](core::Dialog<>* dialog, const char* text) {
    dialog->GetObject().Find("nameInput")->GetComponent<engine::TextInput>()->SetText(text);
    return dialog;
  };
  // One action to be refused: the event that carries the request, how to open its screen and what
  // to tap there.
  struct Order {
    const char* request;
    std::function<core::Dialog<>*()> open;
    std::vector<const char*> taps;  // on the question if one is open, otherwise on the screen
    const char* message = nullptr;  // toast that is shown at once, if the server need not answer
  };
  // Gives the same order twice on one screen. The first time the refusal comes quickly, the second
  // time after the toast about the missing answer. Afterwards, the screen's texts must equal those
  // of a newly opened one. A failed ASSERT in here leaves just this lambda, so the remaining
  // orders are still tried.
  const auto play = [&](const Order& order) {
    SCOPED_TRACE(std::string(order.request) + " " + order.taps[0]);
    const auto open = [&] {
      // The screen may need data from the server while it opens, so ignoring requests begins only
      // afterwards.
      ignoresRequests = false;
      core::Dialog<>& screen = *order.open();
      Play(1);
      return engine::Ref(&screen);
    };
    // Looks for a question before every tap, because the previous tap may have opened one. For
    // "deleteBtn", "positiveBtn" the first tap goes to the card and the second to the question.
    const auto tapAll = [&](const core::Dialog<>& screen) {
      for (const char* tap : order.taps) {
        const auto* const question = core::FindOpen<core::CommonMsgDialog>();
        question ? TapOn(*question, tap) : TapOn(screen, tap);
      }
    };
    const auto screen = open();
    ignoresRequests = true;
    // An empty text means that no toast may be open while the request is pending.
    const std::string message = order.message ? engine::Localise(order.message) : "";
    for (const bool isSlow : {false, true}) {
      tapAll(*screen);
      EXPECT_TRUE(PlayUntil([&] { return GetToast() == message; }, 0.5));
      if (isSlow && !order.message) {
        EXPECT_TRUE(PlayUntil([] { return GetToast() != ""; }, 11));
        ExpectToast("tip_no_answer_yet");
      }
      Refuse(order.request, server::NotAllowed);
      // The wording of the reason depends on the request, so any toast other than the immediate
      // one is accepted.
      EXPECT_TRUE(PlayUntil([&] { return GetToast() != "" && GetToast() != message; }, 0.1))
          << isSlow;
      core::Dialog<>::CloseDialog("TipsDialog");
      Play(0.5);
      // The screen must survive the failure, as the second round taps on it again and its texts
      // are read afterwards.
      ASSERT_TRUE(screen);
    }
    const auto shown = app::GetVisibleTexts(screen->GetObject());
    core::Dialog<>::CloseAllDialogs();
    Play(0.5);
    // Opening the screen again also ends the ignoring of requests, so the new one shows the state
    // that the server really has.
    EXPECT_EQ(shown, app::GetVisibleTexts(open()->GetObject()));
    core::Dialog<>::CloseAllDialogs();
    Play(0.5);
  };
  // These orders need a player without clan and team. Inviting from the team screen therefore asks
  // for a new team first, which is why "inviteBtn" is paired with group.create. As each order is
  // refused, the next one finds the same state.
  const Order alone[] = {
      {"group.create",
       [&] { return type(core::Open<ClanCreateDialog>(), "Mud Larks"); },
       {"createBtn"}},
      {"group.join",
       [] {
         LocalGroup clan;
         clan.GroupID = "800103";
         return core::Open<ClanJoinDetailDialog>(ClanJoinDetailDialogCtx{{}, clan});
       },
       {"joinBtn"},
       "label_friend_applied"},
      {"group.create", [] { return core::Open<TeamHallDialog>(); }, {"createBtn"}},
      {"group.create", [] { return core::Open<TeamHallDialog>(); }, {"inviteBtn"}},
      {"friend.delete",
       [&] {
         return core::Open<PlayerInfoDialog>(PlayerInfoContext{{}, ben.player.GetUserId()});
       },
       {"deleteBtn", "positiveBtn"}},
      {"friend.response", [] { return core::Open<FriendApplicationDialog>(); }, {"acceptBtn"}},
      {"mail.claim", [] { return core::Open<MailBoxDialog>(); }, {"collectAllBtn"}},
  };
  Play(3);  // until the messages about the new friends are gone
  for (const Order& order : alone) play(order);

  // From here on the player owns a clan and a team with Ann in both. Ben stays outside: he applies
  // to the clan and can still be invited to the team.
  for (const GroupType kind : {GroupType::Clan, GroupType::Team}) {
    GroupInfo wanted;
    wanted.set_grouptype(static_cast<int>(kind));
    wanted.set_needverification(1);
    server::Group group(GetServerPlayer(), wanted);
    group.Save();
    server::Enter(group, ann.player);
    if (group.IsClan()) server::AskToJoin(group, ben.player, "");
  }
  server::LoginStep::RunAll(GetServerPlayer());
  Play(0.1);
  const LocalGroup clan = ClanHandler::GetLocalClan().value();
  // These orders need the groups made above. Quitting the team is refused like the rest, so the
  // team would still be there for a further order.
  const Order together[] = {
      {"group.set.info",
       [&] {
         return type(core::Open<ClanSettingDialog>(ClanSettingCtx{{}, clan}), "Mud Kings");
       },
       {"confirmBtn"}},
      {"group.application.response",
       [&] {
         return core::Open<ClanApplicationDialog>(ClanApplicationCtx{{}, clan.GroupID});
       },
       {"refuseBtn"}},
      {"group.invite.users",
       [] { return core::Open<TeamHallDialog>(); },
       {"inviteBtn"},
       "team_invite"},
      {"chat.send", [] { return core::Open<TeamHallDialog>(); }, {"shareBtn"}},
      {"group.quit", [] { return core::Open<TeamHallDialog>(); }, {"leaveBtn"}},
  };
  for (const Order& order : together) play(order);
}

// No screen waits for the outcome of these orders.
TEST_F(FriendsOnlineTest, BackgroundRequestsReportFailure) {
  // The id is copied, since the orders below need nothing else of Ann.
  const std::string ann = AddOnlineFriend("Annabel").player.GetUserId();
  GroupInfo wanted;
  wanted.set_grouptype(static_cast<int>(GroupType::Clan));
  server::Group clan(GetServerPlayer(), wanted);
  clan.Save();
  server::Enter(clan, friends.front().player);
  server::LoginStep::RunAll(GetServerPlayer());
  Play(3);  // until the message about the new friend is gone
  const std::string id = clan.info.groupid();
  auto& groups = core::Context::Services<SocialController>().group;
  // The orders go straight to the service. Their requests are ignored, so Ann is still in the clan
  // when the last kick in this test is really carried out.
  const std::pair<server::EventName, std::function<void()>> orders[] = {
      {server::Events::GroupMemberInfoSet,
       [&] { groups.SetGroupMemberInfo(id, ann, GroupRole::GroupManager); }},
      {server::Events::GroupTransfer, [&] { groups.TransferGroup(id, ann); }},
      {server::Events::GroupKickUser, [&] { groups.KickGroupUser(id, {ann}); }},
      {server::Events::GroupInviteResp, [&] { groups.AcceptGroupInvite("700200", ann); }},
  };
  for (const auto& [event, order] : orders) {
    ignoresRequests = true;
    order();
    // Nothing may be reported within the first 5 seconds, but the toast must come within the next
    // 6. A refusal that arrives even later still has to be shown.
    Play(5);
    EXPECT_EQ(GetToast(), "");
    EXPECT_TRUE(PlayUntil([] { return GetToast() != ""; }, 6));
    ExpectToast("tip_no_answer_yet");
    RefuseIgnoredRequest(event);
    ExpectToast("unknown_error");
  }
  ignoresRequests = true;
  core::Context::Services<Friend>().AddFriend("200058");
  Play(11);
  EXPECT_EQ(GetToast(), "") << "must not require an answer";
  RefuseIgnoredRequest(server::Events::FriendAdd);
  ExpectToast("unknown_error");
  // The refusal must also end the pending state, or the player would appear to be still waiting
  // for this friend.
  EXPECT_FALSE(core::Context::Services<Friend>().IsRequestPending("200058"));
  // Now the server answers, so no toast follows even after 11 seconds. The count drops from 2 to
  // 1, the player.
  groups.KickGroupUser(id, {ann});
  Play(11);
  EXPECT_EQ(GetToast(), "");
  EXPECT_EQ(GroupDB::GetGroupMemberCount(id), 1u);
}

// After any change, an open screen must show the same as one that has just been opened.
TEST_F(FriendsOnlineTest, OpenScreensFollowChanges) {
  test::ServerClient& ann = AddOnlineFriend("Annabel");
  for (const GroupType kind : {GroupType::Clan, GroupType::Team}) {
    GroupInfo wanted;
    wanted.set_grouptype(static_cast<int>(kind));
    wanted.set_groupname("Mud Larks");
    wanted.set_needverification(1);
    server::Group group(GetServerPlayer(), wanted);
    group.Save();
    server::Enter(group, ann.player);
  }
  server::LoginStep::RunAll(GetServerPlayer());
  Play(0.1);
  const std::string clan = ClanHandler::GetLocalClan()->GroupID;
  // Part of every name and message below, so that each batch of changes differs from the ones
  // before.
  int round = 0;
  // Makes one batch of changes that touches all the screens below: a new nickname, trophies,
  // friends, members, applications, a message and a letter.
  const auto happen = [&] {
    const auto name = [&](const char* who) { return fmt::format("{} {}", who, round); };
    ++round;
    NicknameChangeReq rename;
    rename.set_nickname(name("Ann"));
    ann.Send("user.update.name", rename);
    Give(ann.player, core::ResType::Trophy, 30);
    test::ServerClient &ben = AddOnlineFriend(name("Ben")), &cem = AddOnlineFriend(name("Cem"));
    auto team = server::Group::FindOf(ann.player, GroupType::Team).value();
    // Each batch adds a member, so the team may fill up over the many screens. Ann has to stay
    // because the groups are looked up through her, and the player because the screens show the
    // player's own team.
    if (team.IsFull()) {
      for (server::Player* member : team.GetPlayers()) {
        if (member != &ann.player && member != &GetServerPlayer()) server::Leave(team, *member);
      }
    }
    server::Enter(team, cem.player);
    auto larks = server::Group::FindOf(ann.player, GroupType::Clan).value();
    server::AskToJoin(larks, ben.player, "");
    server::Enter(larks, cem.player);
    server::AskToBeFriends(GetServerPlayer().GetWorld().players.Create(name("Dora")),
                           GetServerPlayer());
    MsgData words;
    words.set_clientmsgid(name("hi"));
    words.set_recvid(GetServerPlayer().GetUserId());
    words.set_sessiontype(ChatConst::SingleChatType);
    words.set_contenttype(Constant::Text);
    words.set_content(name("Hi"));
    ann.Send("chat.send", words);
    server::SendMail(GetServerPlayer(), {{"type", 1}, {"days", 3}});
    Play(1);
  };
  const auto openTab = [&](SocialTabType tab) {
    return [this, tab]() -> const engine::Component* {
      // Each tab is opened twice per screen checked. The old hub goes first, or there would be two
      // objects with the name that Find looks for.
      if (screen) engine::Destroy(screen.Get());
      Show(R"(<Use template="Dialogs/HomeTabSocialDialog" name="hub"/>)");
      auto& hub = Find<HomeTabSocialDialog>("hub");
      hub.Open();
      hub.SelectTab(tab);
      return &hub;
    };
  };
  const std::pair<const char*, std::function<const engine::Component*()>> screens[] = {
      {"card",
       [&] {
         return core::Open<PlayerInfoDialog>(PlayerInfoContext{{}, ann.player.GetUserId()});
       }},
      {"friend requests", [] { return core::Open<FriendApplicationDialog>(); }},
      {"team", [] { return core::Open<TeamHallDialog>(); }},
      {"team chat", [] { return core::Open<TeamPreviewDialog>(); }},
      {"clan requests",
       [&] {
         return core::Open<ClanApplicationDialog>(ClanApplicationCtx{{}, clan});
       }},
      {"roles", [] { return core::Open<ClanRoleDialog>(); }},
      {"chat",
       [&] {
         return core::Open<ChatDialog>(
             ChatDialogCtx{{}, "", ann.player.GetUserId(), "", ChatConst::SingleChatType});
       }},
      {"letters", [] { return core::Open<MailBoxDialog>(); }},
      {"clan", openTab(SocialTabType::ClanPage)},
      {"friends", openTab(SocialTabType::FriendsPage)},
      {"chats", openTab(SocialTabType::ChatPanel)},
  };
  for (const auto& [name, open] : screens) {
    const auto read = [&](const engine::Component& shown) {
      Play(1);
      auto words = app::GetVisibleTexts(shown.GetObject());
      // The set difference below needs sorted input. It also makes the comparison independent of
      // the order in which the texts are found.
      std::ranges::sort(words);
      // The remaining time changes.
      std::erase_if(words, [](const auto& one) { return one.find("expires") != one.npos; });
      return words;
    };
    const engine::Component& shown = *open();
    const auto before = read(shown);
    happen();
    // Reads the screen that has been open all along, before the dialogs are closed.
    const auto after = read(shown);
    core::Dialog<>::CloseAllDialogs();
    Play(0.5);
    std::vector<std::string> lies;
    // Collects the texts that just one of the two screens shows. Repetitions count as well: if one
    // shows "30" twice and the other once, a "30" is left over.
    std::ranges::set_symmetric_difference(after, read(*open()), std::back_inserter(lies));
    EXPECT_EQ(lies, std::vector<std::string>()) << name;
    core::Dialog<>::CloseAllDialogs();
    Play(0.5);
  }
}

// Deleting a chat needs no confirmation, so the menu must keep pointing at the chat that it
// deletes.
TEST_F(FriendsOnlineTest, ChatsKeepTheirPlacesUnderOpenMenu) {
  test::ServerClient &ann = AddOnlineFriend("Annabel"), &ben = AddOnlineFriend("Benjamin");
  // The text doubles as the id of the message, so each call needs a different one. The second
  // played afterwards lets the message arrive before the next is written.
  const auto write = [&](test::ServerClient& writer, const char* words) {
    MsgData message;
    message.set_clientmsgid(words);
    message.set_recvid(GetServerPlayer().GetUserId());
    message.set_sessiontype(ChatConst::SingleChatType);
    message.set_contenttype(Constant::Text);
    message.set_content(words);
    writer.Send("chat.send", message);
    Play(1);
  };
  write(ben, "hello");
  write(ann, "hi");
  Show(R"(<Use template="Dialogs/HomeTabSocialDialog" name="hub"/>)");
  auto& hub = Find<HomeTabSocialDialog>("hub");
  hub.Open();
  hub.SelectTab(SocialTabType::ChatPanel);
  Play(1);
  auto& chats = *hub.GetComponentInChildren<ConversationPanel>();
  // Looks the row up anew each time, because a new message can change which chat is at the top.
  const auto getTopChat = [&] {
    auto& row = *chats.GetComponentInChildren<engine::ListView>()->FindRow(0);
    return engine::Ref(row.GetComponent<ConversationItem>());
  };
  const auto getWriter = [&] { return getTopChat()->GetViewModel().UserID; };
  ASSERT_EQ(getWriter(), ann.player.GetUserId());
  // Opens the menu for Ann's chat, which is on top because she wrote last.
  chats.OnLongClickListener(getTopChat());
  write(ben, "are you there?");
  // Ben's new message would normally lift his chat to the top, but not while the menu is open.
  EXPECT_EQ(getWriter(), ann.player.GetUserId());
  // A true result confirms that the menu was still open until now. Once it is closed, the list
  // catches up and Ben moves to the top.
  EXPECT_TRUE(engine::Popup::CloseTop(nullptr));
  Play(0.2);
  EXPECT_EQ(getWriter(), ben.player.GetUserId());
}

}  // namespace
}  // namespace racer::social
