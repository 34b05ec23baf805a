/*
 * Tests clans and teams: founding, joining, roles, invitations, mute and the behaviour of scripted
 * members. The helpers of the fixture send one request each and check nothing, so a test can also
 * send what the server must refuse and then look at the group. Results are read from the
 * notifications that a client received, from the refusal code, or from the Group in the world.
 * Clans and teams share the same requests and differ by group type, 2 for a clan and 1 for a team.
 * Clients that join again under the same name belong to the same player.
 */
#include "server/social/groups.h"

#include <boost/json.hpp>

#include "proto/task.pb.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/scripted_players.h"
#include "server/social/friends.h"
#include "social/base/constant.h"
#include "social/chat/chat_const.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;
using social::ChatConst;
using social::Constant;
using social::GroupRole;
using social::GroupType;
using test::ServerClient;

class GroupsTest : public test::ServerTest {
 protected:
  // Sets no rule for admission, and such a clan is open: tests that do not call SetRule first can
  // let players in with Ask alone.
  static GroupInfo MakeClan(const std::string& name = "Mud Larks") {
    GroupInfo clan;
    clan.set_groupname(name);
    clan.set_grouptype(2);
    clan.set_faceurl(GetSocialCfg().ClanCfg.ClanAvatar[0].Avatar);
    clan.set_lang("en");
    return clan;
  }
  static GroupInfo MakeTeam() {
    GroupInfo team;
    team.set_grouptype(1);
    team.set_groupname("Team");
    return team;
  }
  // Adds exactly what founding a clan costs, so a successful founding leaves the balance as it was
  // before.
  static void Pay(Player& player) {
    Rewards gems;
    for (const auto& cost : GetSocialCfg().ClanCfg.CreateClanSpend) {
      AddReward(gems, cost.ItemId, cost.ItemCnt);
    }
    ChangeBalances(player, gems);
  }
  // Returns the id of the group of this type that the owner is in after the request, or an empty
  // string if there is none. An owner who already has such a group gets its id, even though the
  // request was refused. The payment stays with the player when nothing is founded.
  std::string Found(ServerClient& owner, const GroupInfo& wanted = MakeClan()) {
    Pay(owner.player);
    CreateGroupReq request;
    *request.mutable_groupinfo() = wanted;
    owner.Send("group.create", request);
    const auto group = Group::FindOf(owner.player, static_cast<GroupType>(wanted.grouptype()));
    return group ? group->info.groupid() : "";
  }
  // With rule 1 applicants wait for an answer, with rule 0 they are admitted at once. The request
  // also carries the name and avatar, so those of MakeClan are repeated here.
  static void SetRule(const std::string& clanId, ServerClient& owner, int rule) {
    SetGroupInfoReq request;
    GroupInfoForSet& clan = *request.mutable_groupinfoforset();
    clan.set_groupid(clanId);
    clan.set_groupname("Mud Larks");
    clan.set_faceurl(GetSocialCfg().ClanCfg.ClanAvatar[0].Avatar);
    clan.mutable_needverification()->set_value(rule);
    owner.Send("group.set.info", request);
  }
  // Depending on the rule of the group, this makes the player a member or leaves an application.
  // It works for teams as well.
  static void Ask(ServerClient& player, const std::string& clanId) {
    JoinGroupReq request;
    request.set_groupid(clanId);
    player.Send("group.join", request);
  }
  // Accepts the application in the name of doorkeeper, who need not have the right to do so.
  static void Answer(ServerClient& doorkeeper, const std::string& clanId, const Player& applicant) {
    GroupApplicationResponseReq request;
    request.set_groupid(clanId);
    request.set_fromuserid(applicant.GetUserId());
    request.set_handleresult(Constant::AcceptApplication);
    doorkeeper.Send("group.application.response", request);
  }
  static void Kick(ServerClient& player, const std::string& clanId, const Player& other) {
    KickGroupMemberReq request;
    request.set_groupid(clanId);
    request.add_kickeduseridlist(other.GetUserId());
    player.Send("group.kick.user", request);
  }
  static void SetRole(ServerClient& player, const std::string& clanId, const Player& other,
                      int role) {
    SetGroupMemberInfoReq request;
    request.set_groupid(clanId);
    request.set_userid(other.GetUserId());
    request.mutable_rolelevel()->set_value(role);
    player.Send("group.member.info.set", request);
  }
  // Returns the types of the notifications since the last call.
  static std::vector<int> TakeNotificationTypes(ServerClient& client) {
    // Other pushes are taken and dropped as well, so a test must read what it needs from them
    // before this call.
    std::vector<int> types;
    for (const auto& push : client.TakePushes()) {
      TipsComm tips;
      if (push.event() == "group.notification" && tips.ParseFromString(push.data())) {
        types.push_back(tips.tipstype());
      }
    }
    return types;
  }
  // Looks up the player's own group of the type and compares its id. A player without a group of
  // that type is in none, so the answer is false.
  static bool IsIn(Player& player, const std::string& groupId, GroupType type = GroupType::Clan) {
    const auto group = Group::FindOf(player, type);
    return group && group->info.groupid() == groupId;
  }
};

TEST_F(GroupsTest, ClanCostsGemsAndIsRanked) {
  ServerClient& ann = Join("ann");
  CreateGroupReq request;
  *request.mutable_groupinfo() = MakeClan();
  while (GetBalance(ann.player, 901) > 0) {
    Rewards all;
    // Takes away the whole balance of gems (901), so that the valid clan below can fail only for
    // want of payment.
    AddReward(all, 901, -GetBalance(ann.player, 901));
    ChangeBalances(ann.player, all);
  }
  ann.Send("group.create", request);
  EXPECT_NE(ann.GetRefusal("group.create"), 0) << "must refuse a player without gems";
  // The first name is too short and the second, with 17 characters, too long. The others contain a
  // line break or nothing but blanks. Found pays for each attempt, so a refusal cannot be due to
  // the price.
  for (const char* name : {"Lar", "Mud Larks forever", "Mud\nLarks", "    "}) {
    EXPECT_EQ(Found(ann, MakeClan(name)), "") << name;
  }
  // Includes the gems that the refused attempts left behind. Found adds the price and the founding
  // takes it away, so the balance must end up here again.
  const std::int64_t before = GetBalance(ann.player, 901);
  ann.TakePushes();
  const std::string clan = Found(ann);
  ASSERT_NE(clan, "");
  EXPECT_EQ(GetBalance(ann.player, 901), before);
  // The + 0 makes a plain int of the constant, so that the deduced vector has the type that
  // TakeNotificationTypes returns.
  EXPECT_EQ(TakeNotificationTypes(ann), std::vector{Constant::GroupCreatedNotification + 0});
  // Found looks up the clan that Ann is in, which must still be the first one.
  EXPECT_EQ(Found(ann, MakeClan("Second one")), clan) << "must not create a second clan";

  SearchGroupsReq search;
  // Part of the name in small letters must be enough to find the clan.
  search.set_keyword("mud l");
  search.set_grouptype(2);
  ann.Send("group.search", search);
  const auto found = ann.Get<SearchGroupsResp>("group.search");
  ASSERT_EQ(found.groupinfolist_size(), 1);
  // The new clan has no trophies, so scripted clans must stand before it. The ranking below must
  // give Ann the same rank as the search.
  EXPECT_GT(found.groupinfolist(0).rank(), 5);
  GroupRankReq rank;
  rank.set_page(1);
  ann.Send("group.rank", rank);
  const auto ranking = ann.Get<GroupRankResp>("game.group.rank.sync");
  ASSERT_GT(ranking.list_size(), 10);
  EXPECT_GE(ranking.list(0).trophy(), ranking.list(1).trophy());
  EXPECT_EQ(ranking.selfrank(), found.groupinfolist(0).rank());
}

TEST_F(GroupsTest, AuthorizedMembersAdmitAndRemovePlayers) {
  ServerClient &ann = Join("ann"), &ben = Join("ben"), &cem = Join("cem");
  const std::string clan = Found(ann);
  SetRule(clan, ann, 1);
  TakeNotificationTypes(ann);
  Ask(ben, clan);
  EXPECT_EQ(TakeNotificationTypes(ann),
            std::vector{Constant::JoinGroupApplicationNotification + 0});
  Answer(ben, clan, ben.player);
  EXPECT_FALSE(IsIn(ben.player, clan)) << "must not let applicants admit themselves";
  Answer(ann, clan, ben.player);
  EXPECT_TRUE(IsIn(ben.player, clan));
  // The order matters: Ann hears that a member entered, then that the clan has changed, and at
  // last that the application was accepted.
  EXPECT_EQ(
      TakeNotificationTypes(ann),
      (std::vector{Constant::MemberEnterNotification + 0, Constant::GroupInfoSetNotification + 0,
                   Constant::GroupApplicationAcceptedNotification + 0}));
  SetRule(clan, ann, 0);
  Ask(cem, clan);
  EXPECT_TRUE(IsIn(cem.player, clan)) << "must admit everyone to an open clan";
  // Ben is an ordinary member here, so he can remove neither another member nor the leader. As a
  // manager he can remove Cem, but still not Ann.
  Kick(ben, clan, cem.player);
  Kick(ben, clan, ann.player);
  EXPECT_TRUE(IsIn(cem.player, clan));
  EXPECT_TRUE(IsIn(ann.player, clan));
  SetRole(ann, clan, ben.player, GroupRole::GroupManager);
  Kick(ben, clan, ann.player);
  EXPECT_TRUE(IsIn(ann.player, clan)) << "must not remove the leader";
  TakeNotificationTypes(cem);
  Kick(ben, clan, cem.player);
  EXPECT_FALSE(IsIn(cem.player, clan));
  // The removed player is told too, although he is no longer a member.
  EXPECT_EQ(TakeNotificationTypes(cem), std::vector{Constant::MemberKickedNotification + 0});
}

TEST_F(GroupsTest, ClanMembersCanClaimTheClanTask) {
  ServerClient &ann = Join("ann"), &ben = Join("ben");
  const std::string clan = Found(ann);
  SetRule(clan, ann, 0);
  Ask(ben, clan);
  Advance(1);
  TaskClaimReq request;
  request.set_taskgroupid(1);
  request.set_taskid(175);
  // The founder and a member who joined later must both be able to claim the task. A refusal code
  // of 0 means that the claim was accepted.
  for (ServerClient* member : {&ann, &ben}) {
    member->Send("task.claim", request);
    EXPECT_EQ(member->GetRefusal("task.claim"), 0);
  }
}

TEST_F(GroupsTest, JoiningAClanWithdrawsRequestsToOthers) {
  ServerClient &ann = Join("ann"), &ben = Join("ben"), &cem = Join("cem");
  const std::string clan = Found(ann), other = Found(cem);
  // The first pair fixes the element type of the list, which lets the second be written in plain
  // braces. After the loop, Ben has an open application in both clans.
  for (const auto& [id, owner] : {std::pair(clan, &ann), {other, &cem}}) {
    SetRule(id, *owner, 1);
    Ask(ben, id);
  }
  TakeNotificationTypes(ben);
  TakeNotificationTypes(cem);
  Answer(ann, clan, ben.player);
  EXPECT_TRUE(Group::Find(*world, other)->requests.empty());
  // Cem learns that the application is gone through the notice for a rejected one. Ben must not
  // get such a notice, since nobody turned him down.
  EXPECT_EQ(TakeNotificationTypes(cem),
            std::vector{Constant::GroupApplicationRejectedNotification + 0});
  const std::vector<int> notices = TakeNotificationTypes(ben);
  EXPECT_EQ(std::ranges::count(notices, Constant::GroupApplicationRejectedNotification + 0), 0);
}

TEST_F(GroupsTest, MembersSeeTheSameTrophies) {
  ServerClient &ann = Join("ann"), &ben = Join("ben");
  const std::string clan = Found(ann);
  SetRule(clan, ann, 0);
  const auto win = [](ServerClient& player, int trophies) {
    Rewards won;
    AddReward(won, 601, trophies);
    ChangeBalances(player.player, won);
  };
  // Returns the clan's trophies from the notification that Ann got last. Nothing is cleared
  // between the two calls, so Get has to find the newest one.
  const auto hear = [&] {
    TipsComm tips = ann.Get<TipsComm>("group.notification");
    GroupInfoSetTips changed;
    EXPECT_TRUE(changed.ParseFromString(tips.detail()));
    return changed.group().trophy();
  };
  // Ben wins his trophies before he joins, so they must count from the moment he enters: first 0 +
  // 30, then 12 more from Ann make 42.
  win(ben, 30);
  Ask(ben, clan);
  EXPECT_EQ(hear(), 30);
  win(ann, 12);
  EXPECT_EQ(hear(), 42);
}

// Members who may assign roles must not gain more power that way.
TEST_F(GroupsTest, MembersCannotGrantPermissionsTheyLack) {
  ServerClient &ann = Join("ann"), &ben = Join("ben"), &cem = Join("cem");
  const std::string clan = Found(ann);
  Ask(ben, clan);
  Ask(cem, clan);
  GroupRoleAddReq add;
  add.set_groupid(clan);
  add.mutable_roleinfo()->set_rolename("Coach");
  ben.Send("group.role.add", add);
  EXPECT_NE(ben.GetRefusal("group.role.add"), 0);
  ann.Send("group.role.add", add);
  // Three built-in roles come first in the list, so the added one is at index 3.
  const int coach = Group::Find(*world, clan)->info.grouprole().roleinfo(3).roleid();
  EXPECT_GE(coach, GroupRole::GroupCustom);
  GroupRoleUpdateReq update;
  update.set_groupid(clan);
  update.mutable_roleinfo()->set_roleid(coach);
  // The power is a set of bits. This role has the third one alone, with the value 4.
  update.mutable_roleinfo()->set_rolepower(1u << 2);  // may change roles
  ann.Send("group.role.update", update);
  SetRole(ann, clan, ben.player, coach);
  const auto getRole = [&](const Player& player) {
    return Group::Find(*world, clan)->FindMember(player.GetUserId())->rolelevel();
  };
  ASSERT_EQ(getRole(ben.player), coach);
  // Ben may now assign roles, but manager and owner have powers that he lacks. He must not be able
  // to give them to Cem or to himself.
  SetRole(ben, clan, cem.player, GroupRole::GroupManager);
  SetRole(ben, clan, cem.player, GroupRole::GroupOwner);
  SetRole(ben, clan, ben.player, GroupRole::GroupManager);
  EXPECT_EQ(getRole(cem.player), GroupRole::GroupMember);
  EXPECT_EQ(getRole(ben.player), coach);
  // His own role gives Cem no more power than Ben has, so this is allowed.
  SetRole(ben, clan, cem.player, coach);
  EXPECT_EQ(getRole(cem.player), coach);
}

TEST_F(GroupsTest, LeaderMustTransferClanBeforeLeaving) {
  ServerClient &ann = Join("ann"), &ben = Join("ben");
  const std::string clan = Found(ann);
  Ask(ben, clan);
  QuitGroupReq quit;
  quit.set_groupid(clan);
  // Has no effect while Ann leads a clan with another member in it. Once Ben leads, the same
  // request works.
  ann.Send("group.quit", quit);
  EXPECT_TRUE(IsIn(ann.player, clan));
  TransferGroupOwnerReq transfer;
  transfer.set_groupid(clan);
  transfer.set_newowneruserid(ben.player.GetUserId());
  // Ben asks for the leadership himself, which must fail, because only the leader can give it
  // away.
  ben.Send("group.transfer", transfer);
  EXPECT_TRUE(Group::Find(*world, clan)->IsOwner(ann.player));
  ann.Send("group.transfer", transfer);
  EXPECT_TRUE(Group::Find(*world, clan)->IsOwner(ben.player));
  ann.Send("group.quit", quit);
  EXPECT_FALSE(IsIn(ann.player, clan));
  // Ann comes back as an ordinary member, so someone is left to take over when Ben's account is
  // deleted.
  Ask(ann, clan);
  world->players.Delete(ben.player.GetToken());
  EXPECT_TRUE(Group::Find(*world, clan)->IsOwner(ann.player))
      << "must replace a leader whose account was deleted";
  // Ann leads again, but she is the last member and may leave. The clan ends with her.
  ann.Send("group.quit", quit);
  EXPECT_FALSE(Group::Find(*world, clan)) << "must delete a clan without members";
}

TEST_F(GroupsTest, InvitationsWaitForOfflinePlayers) {
  ServerClient &ann = Join("ann"), &ben = Join("ben");
  ben.session.Begin();
  ServerClient& away = Join("cem");
  Player& cem = away.player;
  // Without a session Cem counts as offline, although his client still exists. The invitation has
  // to be kept for him.
  cem.session = nullptr;
  GroupInfo wanted;
  wanted.set_groupname("Ann's Team");
  wanted.set_grouptype(1);
  const std::string team = Found(ann, wanted);
  InviteUserToGroupReq invite;
  invite.set_groupid(team);
  invite.add_inviteduseridlist(cem.GetUserId());
  ben.Send("group.invite.users", invite);
  EXPECT_NE(ben.GetRefusal("group.invite.users"), 0)
      << "must refuse invitations from outside the team";
  ann.Send("group.invite.users", invite);

  // Showing the invitation once must not use it up. Cem connects and does not answer, so it has to
  // come again on his next visit.
  Join("cem").session.Begin();  // Cem plays on without an answer
  ServerClient& back = Join("cem");
  back.session.Begin();
  BeInvitedToGroupTips invitation;
  TipsComm tips = back.Get<TipsComm>("group.notification");
  ASSERT_TRUE(invitation.ParseFromString(tips.detail()));
  EXPECT_EQ(invitation.group().groupid(), team);
  ResponseBeInvitedToGroupReq accept;
  accept.set_groupid(team);
  accept.set_handleresult(1);
  // Ben knows the id of the team but was not invited, so his acceptance must not count.
  ben.Send("group.invite.response", accept);
  EXPECT_FALSE(IsIn(ben.player, team, GroupType::Team))
      << "must not admit a player without an invitation";
  back.Send("group.invite.response", accept);
  EXPECT_TRUE(IsIn(cem, team, GroupType::Team));
}

TEST_F(GroupsTest, PendingInvitationIsNotRepeated) {
  ServerClient& ann = Join("ann");
  GroupInfo wanted;
  wanted.set_grouptype(1);
  wanted.set_groupname("Team");
  InviteUserToGroupReq invite;
  invite.set_groupid(Found(ann, wanted));
  invite.add_inviteduseridlist(GetScriptedPlayers()[0].userId);
  ann.TakePushes();
  // The scripted player answers only when the clock moves, so the first invitation is still open
  // during the other 99. One answer in the end shows that they were not counted.
  for (int i = 0; i < 100; ++i) ann.Send("group.invite.users", invite);
  Advance(10);
  EXPECT_EQ(std::ranges::count(TakeNotificationTypes(ann), Constant::GroupInviteRespNotification),
            1);
}

// A friend may repeat invitations after refusals, and a program may use a new account each time.
TEST_F(GroupsTest, InvitationsAreRateLimited) {
  ServerClient &ann = Join("ann"), &ben = Join("ben");
  AskToBeFriends(ann.player, ben.player);
  AskToBeFriends(ben.player, ann.player);
  // Sends Ben one invitation per second for a minute and returns how many reached him. He refuses
  // each time, so no open invitation holds back the next one, and what remains is the limit on
  // frequency.
  const auto countInvitations = [&](const std::function<ServerClient&(int second)>& getInviter) {
    int questions = 0;
    TakeNotificationTypes(ben);
    for (int second = 0; second < 60; ++second) {
      ServerClient& inviter = getInviter(second);
      const auto team = Group::FindOf(inviter.player, GroupType::Team);
      InviteUserToGroupReq invite;
      // An inviter who already has a team uses it again. Ann therefore founds one in the first
      // round, while each stranger founds a new one.
      invite.set_groupid(team ? team->info.groupid() : Found(inviter, MakeTeam()));
      invite.add_inviteduseridlist(ben.player.GetUserId());
      inviter.Send("group.invite.users", invite);
      ResponseBeInvitedToGroupReq refuse;
      refuse.set_groupid(invite.groupid());
      refuse.set_handleresult(Constant::RejectApplication);
      questions += static_cast<int>(
          std::ranges::count(TakeNotificationTypes(ben), Constant::GroupBeInvitedNotification));
      ben.Send("group.invite.response", refuse);
      Advance(1);
    }
    return questions;
  };
  // The return type must be written out. Without it the lambda would return a copy of the client
  // instead of a reference to it.
  const int ofFriend = countInvitations([&](int) -> ServerClient& { return ann; });
  const int ofStrangers = countInvitations(
      [&](int second) -> ServerClient& { return Join(fmt::format("stranger {}", second)); });
  // The same range holds for one friend who repeats herself and for 60 different accounts, so the
  // limit must count per invited player as well.
  for (const int questions : {ofFriend, ofStrangers}) {
    EXPECT_GE(questions, 3);
    EXPECT_LE(questions, 4);
  }
  // Further invitations are delayed until the pause is over.
  TakeNotificationTypes(ben);
  for (const char* name : {"dan", "eve"}) {
    ServerClient& inviter = Join(name);
    InviteUserToGroupReq invite;
    invite.set_groupid(Found(inviter, MakeTeam()));
    invite.add_inviteduseridlist(ben.player.GetUserId());
    inviter.Send("group.invite.users", invite);
  }
  // Both invitations fall into the pause and are delivered one at a time: none at once, one after
  // the first minute, and the other after a further minute.
  for (int minute = 0; minute < 2; ++minute) {
    EXPECT_EQ(std::ranges::count(TakeNotificationTypes(ben), Constant::GroupBeInvitedNotification),
              0);
    Advance(60);
    EXPECT_EQ(std::ranges::count(TakeNotificationTypes(ben), Constant::GroupBeInvitedNotification),
              1);
  }
}

TEST_F(GroupsTest, RemovedMemberMustApplyToOpenClan) {
  ServerClient &ann = Join("ann"), &ben = Join("ben");
  const std::string clan = Found(ann);
  Ask(ben, clan);
  ASSERT_TRUE(IsIn(ben.player, clan));
  Kick(ann, clan, ben.player);
  // The clan is still open, but a removed member no longer gets in by asking. The request is kept
  // as an application, which is why Ann's answer below can admit him.
  Ask(ben, clan);
  EXPECT_FALSE(IsIn(ben.player, clan));
  Answer(ann, clan, ben.player);
  EXPECT_TRUE(IsIn(ben.player, clan));
}

TEST_F(GroupsTest, RemovedMemberIsNotifiedOnReturn) {
  ServerClient &ann = Join("ann"), &ben = Join("ben");
  const std::string team = Found(ann, MakeTeam());
  Ask(ben, team);
  ASSERT_TRUE(IsIn(ben.player, team, GroupType::Team));
  // Takes Ben offline before he is removed, so the notice cannot reach him and must wait for his
  // return three days later.
  ben.player.session = nullptr;
  Kick(ann, team, ben.player);
  Advance(3 * Day);
  // Connects Ben again and counts the notices of his removal. The first call must find one and the
  // second none, as it is delivered once.
  const auto countNotices = [&] {
    ServerClient& back = Join("ben");
    back.session.Begin();
    return std::ranges::count(TakeNotificationTypes(back), Constant::MemberKickedNotification);
  };
  EXPECT_EQ(countNotices(), 1);
  EXPECT_EQ(countNotices(), 0);
  ServerClient& back = Join("ben");
  // Three days after the removal Ben may join the team again. Right after the second removal he is
  // refused with a code of its own.
  Ask(back, team);
  ASSERT_TRUE(IsIn(ben.player, team, GroupType::Team));
  Kick(ann, team, ben.player);
  Ask(back, team);
  EXPECT_EQ(back.GetRefusal("group.join"), KickedFromGroup);
}

TEST_F(GroupsTest, FullRequestListAdmitsPlayersWhoHaveRaced) {
  // More than the list of applications holds, so each flood alone fills it.
  constexpr int Many = 60;
  ServerClient &ann = Join("ann"), &ben = Join("ben");
  const std::string clan = Found(ann);
  SetRule(clan, ann, 1);
  Rewards won;
  AddReward(won, 601, 30);
  ChangeBalances(ben.player, won);
  // Lets many new accounts without trophies apply. One flood comes before Ben's application and
  // one after it, so he has to get into a full list and stay there.
  const auto flood = [&](const char* name) {
    for (int i = 0; i < Many; ++i) Ask(Join(fmt::format("{} {}", name, i)), clan);
  };
  flood("early");
  Ask(ben, clan);
  flood("late");
  EXPECT_LT(Group::Find(*world, clan)->requests.size(), Many);
  // An answer has an effect only if the application is still there, so Ben's membership proves
  // that it was kept.
  Answer(ann, clan, ben.player);
  EXPECT_TRUE(IsIn(ben.player, clan));
}

TEST_F(GroupsTest, JoinNoticesAreRateLimited) {
  ServerClient &ann = Join("ann"), &ben = Join("ben");
  const std::string clan = Found(ann);
  QuitGroupReq quit;
  quit.set_groupid(clan);
  ann.TakeEvents();
  // Each round makes Ben enter and leave the open clan. Of a hundred such rounds, Ann may see
  // three chat messages at most.
  for (int i = 0; i < 100; ++i) {
    Ask(ben, clan);
    ben.Send("group.quit", quit);
  }
  EXPECT_LE(std::ranges::count(ann.TakeEvents(), "im.msg.receive"), 3);
}

TEST_F(GroupsTest, UnansweredInvitationsDoNotBlockNewOnes) {
  Player& invited = Join("invited").player;
  // Has the named player found a team and invite the player, as a friend if wanted. Returns the
  // team's id, which is also the key in GetInvitations.
  const auto invite = [&](const std::string& name, bool isFriend) {
    ServerClient& inviter = Join(name);
    if (isFriend) {
      AskToBeFriends(invited, inviter.player);
      AskToBeFriends(inviter.player, invited);
    }
    InviteUserToGroupReq request;
    request.set_groupid(Found(inviter, MakeTeam()));
    request.add_inviteduseridlist(invited.GetUserId());
    inviter.Send("group.invite.users", request);
    return request.groupid();
  };
  std::string last;
  // 30 invitations are more than the 20 that are kept. The newest must be among them, so older
  // ones have to give way.
  for (int i = 0; i < 30; ++i) last = invite(fmt::format("inviter {}", i), false);
  EXPECT_TRUE(GetInvitations(invited).contains(last));
  EXPECT_LE(GetInvitations(invited).size(), 20u);
  for (int i = 0; i < 30; ++i) last = invite(fmt::format("friend {}", i), true);
  // A copy, so that it still shows the state before the stranger's invitation, which must not push
  // out any of these.
  const auto ofFriends = GetInvitations(invited);
  EXPECT_TRUE(ofFriends.contains(last));
  invite("stranger", false);
  for (const auto& [team, invitation] : ofFriends) {
    EXPECT_TRUE(GetInvitations(invited).contains(team)) << "must keep invitations of friends";
  }
}

TEST_F(GroupsTest, MembersCanChatUnlessMuted) {
  ServerClient &ann = Join("ann"), &ben = Join("ben"), &cem = Join("cem");
  const std::string clan = Found(ann);
  Ask(ben, clan);
  // Returns 0 if the message reached Ben, who stands for the members, and otherwise the error code
  // that the writer got. Both clients are cleared first, so an earlier message cannot count as
  // this one.
  const auto write = [&](ServerClient& writer) {
    MsgData message;
    message.set_groupid(clan);
    message.set_clientmsgid("1");
    message.set_sessiontype(ChatConst::ClanChatType);
    message.set_contenttype(Constant::Text);
    message.set_content("hi");
    ben.TakePushes();
    writer.TakePushes();
    writer.Send("chat.send", message);
    const auto pushes = ben.TakePushes();
    const bool isRead = std::ranges::any_of(
        pushes, [](const auto& push) { return push.event() == "im.msg.receive"; });
    return isRead ? 0 : writer.Get<MsgDataResp>("chat.send").errcode();
  };
  EXPECT_EQ(write(ann), 0);
  EXPECT_EQ(write(cem), NotInGroup);
  GroupSwitchReq quiet;
  quiet.set_groupid(clan);
  // The underscore comes from protobuf, which adds it to field names that are C++ keywords.
  quiet.set_switch_(1);
  ben.Send("group.mute.switch", quiet);
  EXPECT_EQ(write(ann), 0) << "must let only the leader mute the clan";
  ann.Send("group.mute.switch", quiet);
  // The mute applies to the leader who ordered it as well.
  EXPECT_EQ(write(ann), NotAllowed);
}

TEST_F(GroupsTest, ScriptedClansAdmitPlayers) {
  ServerClient& ann = Join("ann");
  Ask(ann, "800102");
  // Scripted clans take some time to answer, so Ann is not admitted at once. After the restart,
  // the sync must still show her clan with its members and their names.
  EXPECT_FALSE(IsIn(ann.player, "800102"));
  Advance(10);
  EXPECT_TRUE(IsIn(ann.player, "800102"));
  Restart();
  ServerClient& later = Join("ann");
  later.session.Begin();
  const auto sync = later.Get<SyncGroupResp>("topic.group.sync");
  ASSERT_EQ(sync.grouplist_size(), 1);
  EXPECT_EQ(sync.grouplist(0).memberlist_size(), 9);
  EXPECT_NE(sync.grouplist(0).memberlist(0).userinfo().nickname(), "");
}

// Clans are lively even if there is only one real player.
TEST_F(GroupsTest, ScriptedPlayersApplyInviteAndLeave) {
  ServerClient& ann = Join("ann");
  const std::string clan = Found(ann);
  SetRule(clan, ann, 1);
  // Moves the clock in steps of a minute, so that scripted players get many occasions to act.
  const auto live = [&](int minutes) {
    for (; minutes > 0; --minutes) Advance(60);
  };
  live(60);
  // Nobody answers in this hour, so the applications must stop at three.
  EXPECT_EQ(Group::Find(*world, clan)->requests.size(), 3u)
      << "must limit the scripted applications";
  // Opens the clan, so that scripted players can join without an answer in the time that follows.
  SetRule(clan, ann, 0);
  GroupApplicationResponseReq all;
  all.set_groupid(clan);
  all.set_handleresult(Constant::AcceptApplication);
  TakeNotificationTypes(ann);
  ann.Send("group.allapplication.response", all);
  const std::vector<int> types = TakeNotificationTypes(ann);
  ASSERT_FALSE(types.empty());
  // Accepting all may cause other notices first, but the one that confirms the whole action must
  // be the last.
  EXPECT_EQ(types.back(), Constant::GroupAllApplicationAcceptedNotification + 0);
  live(90);
  const std::size_t members = Group::Find(*world, clan)->members.size();
  // The clan must grow by itself beyond eight members, but scripted players must not fill it past
  // 15.
  EXPECT_GT(members, 8u);
  EXPECT_LE(members, 15u);

  for (int i = 0; i < 20; ++i) {
    // Makes twenty other scripted players, 500 to 519, friends of Ann before the ten hours in
    // which invitations and departures must occur.
    Player& friendly = *world->players.Find(GetScriptedPlayers()[500 + i].userId);
    AskToBeFriends(friendly, ann.player);
    AskToBeFriends(ann.player, friendly);
  }
  TakeNotificationTypes(ann);
  live(600);
  const std::vector<int> notices = TakeNotificationTypes(ann);
  const auto has = [&](int type) { return std::ranges::find(notices, type) != notices.end(); };
  EXPECT_TRUE(has(Constant::GroupBeInvitedNotification));
  EXPECT_TRUE(has(Constant::MemberQuitNotification));
}

}  // namespace
}  // namespace racer::server
