/*
 * Handles the players' requests to create, join, leave and manage clans and teams. Most handlers
 * first call Check, which finds the group, tests membership and permission, and sends the refusal
 * itself, so they simply stop if it returns nothing. They then validate the client's values,
 * change the loaded group, save it and notify the members, in this order. Joining, answering and
 * inviting are passed on to the admission functions, which rely on the permission checks made
 * here.
 */
#include <algorithm>
#include <boost/json.hpp>
#include <functional>
#include <ranges>

#include "engine/text/utf8.h"
#include "net/push/ws_client_events.h"
#include "net/words/name_check.h"
#include "net/words/sensitive_words.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/route.h"
#include "server/social/friends.h"
#include "server/social/groups.h"
#include "server/world.h"
#include "social/base/constant.h"

// Requests that change clans and teams. All permissions are checked here.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;
using social::Constant;
using social::GroupRole;
using social::GroupRolePerm;
using social::GroupType;

namespace {

// Counts UTF-16 units, so an emoji outside the basic plane counts as 2, and two of them already
// reach a minimum of 4.
bool IsName(const std::string& name, int shortest, int longest) {
  const int length = engine::CountUtf16(name);
  return length >= shortest && length <= longest && net::NameCheck::IsPresentable(name);
}
bool IsRoleName(const std::string& name) { return IsName(name, 2, 16); }

// Whether the clan's name, introduction, language and badge are valid. A template, because two
// types of messages have these fields.
template <class Message>
bool IsClanCard(const Message& clan) {
  // The introduction is measured in UTF-16 units, the language in bytes.
  constexpr int LongestIntroduction = 200, LongestLanguage = 16;
  const auto& badges = GetSocialCfg().ClanCfg.ClanAvatar;
  // The badge must be one from the configuration, so clients cannot set an arbitrary address as
  // the picture.
  return IsName(clan.groupname(), 4, 12) &&
         engine::CountUtf16(clan.introduction()) <= LongestIntroduction &&
         !net::SensitiveWords::HasSensitiveWords(clan.introduction()) &&
         clan.lang().size() <= LongestLanguage &&
         std::ranges::any_of(
             badges, [&](const net::AvatarData& badge) { return badge.Avatar == clan.faceurl(); });
}

// Returns whether the player could pay. Call it after all other checks, because a successful call
// takes the price.
bool PayForClan(Player& player) {
  Rewards costs;
  AddRewards(costs, GetSocialCfg().ClanCfg.CreateClanSpend);
  return Charge(player, costs);
}

// Invites the players in the list, but at most as many as a player can have friends.
template <class List, class GetId>
void InviteAll(Group& group, Player& player, const List& list, GetId getId) {
  // The limit applies to the entries of the list, so unknown ids count too. `getId` is either a
  // getter of the entry or std::identity for plain ids, and std::invoke can call both.
  for (const auto& entry : list | std::views::take(GetSocialCfg().FriendCfg.FriendLimit)) {
    Player* other = player.GetWorld().players.Find(std::invoke(getId, entry));
    if (other) Invite(group, player, *other);
  }
}

// Returns 0, or why the player cannot create the group.
Refusal FindRefusal(Player& player, const GroupInfo& wanted) {
  const auto type = static_cast<GroupType>(wanted.grouptype());
  const bool isClan = type == GroupType::Clan;
  // The type comes from the client. Everything except clan and team is refused.
  if (!isClan && type != GroupType::Team) return NotPossible;
  // A team counts even if the player is alone in it, while AskToJoin would let them move to
  // another team.
  if (Group::FindOf(player, type)) return isClan ? AlreadyInClan : AlreadyInTeam;
  // Clan names have 4 to 12 units and team names 1 to 40. Teams need no introduction, language or
  // badge.
  const bool isPresentable = isClan ? IsClanCard(wanted) : IsName(wanted.groupname(), 1, 40);
  return isPresentable ? Refusal() : InvalidGroupCard;
}

const Route create(
    Events::GroupCreate, +[](Player& player, const CreateGroupReq& request) {
      const GroupInfo& wanted = request.groupinfo();
      const bool isClan = wanted.grouptype() == static_cast<int>(GroupType::Clan);
      Refusal refusal = FindRefusal(player, wanted);
      // Charges only if nothing else prevents the clan, so a refused request costs nothing.
      if (!refusal && isClan && !PayForClan(player)) refusal = TooExpensive;
      if (refusal) return player.Refuse(Events::GroupCreate, refusal);
      // Copies just the fields that a player may choose. Everything else in the client's message
      // is ignored.
      GroupInfo info;
      info.set_grouptype(wanted.grouptype());
      info.set_groupname(wanted.groupname());
      if (isClan) {
        info.set_introduction(wanted.introduction());
        info.set_faceurl(wanted.faceurl());
        info.set_lang(wanted.lang());
      }
      Group group(player, info);
      // Saved before anyone is notified or invited, because invitations find the group by its id.
      group.Save();
      GroupCreatedTips created;
      *created.mutable_group() = group.MakeInfo();
      *created.mutable_memberlist() = group.MakeMembers();
      created.set_operationtime(Timers::Now());
      group.NotifyMembers(Constant::GroupCreatedNotification, created);
      if (isClan) group.Note(player, Constant::GroupCreatedNotification);
      // The player can have only one clan, so requests to other clans are pointless now.
      if (isClan) WithdrawRequests(player);
      if (!isClan) InviteAll(group, player, request.initmemberlist(), &GroupAddMemberInfo::userid);
    });

// Returns the group if the player has this permission in it. Otherwise, refuses the request.
std::optional<Group> Check(Player& player, EventName event, const std::string& groupId,
                           bool (*mayDo)(Group& group, const Player& player)) {
  // The order of the checks decides the refusal: a missing group, then no membership, then no
  // permission. `mayDo` is called only for members and can rely on that.
  auto group = Group::Find(player.GetWorld(), groupId);
  const bool isMember = group && group->FindMember(player.GetUserId());
  if (isMember && mayDo(*group, player)) return group;
  player.Refuse(event, !group ? GroupIsGone : !isMember ? NotInGroup : NotAllowed);
  return std::nullopt;
}
// Turns each permission into a plain function, because Check takes a function pointer.
template <GroupRolePerm permission>
bool MayDo(Group& group, const Player& player) {
  return group.MayDo(player, permission);
}
bool IsOwner(Group& group, const Player& player) { return group.IsOwner(player); }
// Check has already tested the membership, so nothing is left to check.
bool IsMember(Group&, const Player&) { return true; }
// Whether the player can invite others. Only possible in teams, because the text of the invitation
// mentions a team.
bool CanInvite(Group& group, const Player& player) {
  return !group.IsClan() &&
         (group.IsOwner(player) || group.info.inviteswitch() == Constant::SwitchOn);
}

const Route join(
    Events::GroupJoin, +[](Player& player, const JoinGroupReq& request) {
      auto group = Group::Find(player.GetWorld(), request.groupid());
      // Without a refusal, nothing is sent from here. The player has either entered or has a
      // stored request, and AskToJoin takes care of the notifications.
      const Refusal refusal = group ? AskToJoin(*group, player, request.reqmessage()) : GroupIsGone;
      if (refusal) player.Refuse(Events::GroupJoin, refusal);
    });
const Route quit(
    Events::GroupQuit, +[](Player& player, const QuitGroupReq& request) {
      auto group = Check(player, Events::GroupQuit, request.groupid(), &IsMember);
      if (!group) return;
      // The leader of a clan can leave only as its last member and must otherwise transfer it
      // first. The owner of a team can leave at any time.
      if (group->IsClan() && group->IsOwner(player) && group->members.size() > 1) {
        return player.Refuse(Events::GroupQuit, LeaderCannotLeave);
      }
      Leave(*group, player);
    });
const Route transfer(
    Events::GroupTransfer, +[](Player& player, const TransferGroupOwnerReq& request) {
      auto group = Check(player, Events::GroupTransfer, request.groupid(), &IsOwner);
      Player* other = player.GetWorld().players.Find(request.newowneruserid());
      // Check has already sent the refusal, so this must come before the next one. Otherwise the
      // player would get two.
      if (!group) return;
      if (!other || other == &player || !group->FindMember(other->GetUserId())) {
        return player.Refuse(Events::GroupTransfer, NotPossible);
      }
      TransferOwnership(*group, player, *other);
    });
const Route kick(
    Events::GroupKickUser, +[](Player& player, const KickGroupMemberReq& request) {
      auto group =
          Check(player, Events::GroupKickUser, request.groupid(), &MayDo<GroupRolePerm::GroupKick>);
      if (!group) return;
      Refusal refusal{};
      for (const std::string& userId : request.kickeduseridlist()) {
        Player* other = player.GetWorld().players.Find(userId);
        // Skips unknown players, the player themselves and those who are not members, without a
        // refusal. One of them may have left in the meantime.
        if (!other || other == &player || !group->FindMember(userId)) continue;
        // Only the owner can remove members who can remove others.
        const bool isPeer = group->MayDo(*other, GroupRolePerm::GroupKick);
        // One refused member does not stop the others from being removed. The refusal is sent
        // once, after the loop.
        if (isPeer && !group->IsOwner(player)) {
          refusal = NotAllowed;
          continue;
        }
        Kick(*group, *other);
      }
      if (refusal) player.Refuse(Events::GroupKickUser, refusal);
    });

// Answers one request or all of them. Problems are reported as an error code in the answer, not
// through Refuse, so the client gets an answer even if only some requests could be handled.
void AnswerApplications(
    Player& player,
    const SocketEvent<GroupApplicationResponseReq, GroupApplicationResponseResp>& event,
    const GroupApplicationResponseReq& request, bool isForAll) {
  auto group = Check(player, event, request.groupid(), &MayDo<GroupRolePerm::GroupApplication>);
  const std::int32_t result = request.handleresult();
  // A result other than accept or reject is ignored without an answer.
  if (!group || (result != Constant::AcceptApplication && result != Constant::RejectApplication)) {
    return;
  }
  std::vector<std::string> applicants = {request.fromuserid()};
  if (isForAll) {
    applicants.clear();
    // Copies the ids, because AnswerRequests removes requests from this list while it works
    // through them.
    for (const Group::Request& one : group->requests) applicants.push_back(one.userinfo().userid());
  }
  GroupApplicationResponseResp answer;
  if (const Refusal refusal = AnswerRequests(*group, player, applicants, result)) {
    answer.mutable_commonresp()->set_errcode(refusal);
  }
  player.Push(event, answer);
}
const Route answerOne(
    Events::GroupApplicationResponse,
    +[](Player& player, const GroupApplicationResponseReq& request) {
      AnswerApplications(player, Events::GroupApplicationResponse, request, false);
    });
const Route answerAll(
    Events::GroupAllApplicationResponse,
    +[](Player& player, const GroupApplicationResponseReq& request) {
      AnswerApplications(player, Events::GroupAllApplicationResponse, request, true);
    });

// Checks the permission and the space, then passes the list on to the other InviteAll. The space
// is checked only once, as an invitation does not reserve a place. AnswerInvitation checks it
// again.
template <class Ids>
void InviteAll(Player& player, EventName event, const std::string& groupId, const Ids& userIds) {
  auto group = Check(player, event, groupId, &CanInvite);
  if (!group) return;
  if (group->IsFull()) return player.Refuse(event, GroupIsFull);
  InviteAll(*group, player, userIds, std::identity());
  player.PushBytes(event);  // confirms that the invitations were sent
}
const Route invite(
    Events::GroupInviteUser, +[](Player& player, const InviteUserToGroupReq& request) {
      InviteAll(player, Events::GroupInviteUser, request.groupid(), request.inviteduseridlist());
    });
// Only invites the players, because nobody joins a group without agreeing to it.
const Route addUsers(
    Events::GroupAddUser, +[](Player& player, const AddUserToGroupReq& request) {
      InviteAll(player, Events::GroupAddUser, request.groupid(), request.inviteduseridlist());
    });

const Route answerInvitation(
    Events::GroupInviteResp, +[](Player& player, const ResponseBeInvitedToGroupReq& request) {
      // Takes the invitation out of the map, so it can be answered only once, whatever the result
      // is.
      const auto invitation = GetInvitations(player).extract(request.groupid());
      // Rejecting an invitation that no longer exists is harmless and needs no message. Accepting
      // one is refused, which also prevents players from entering a group that did not invite
      // them.
      if (!invitation && request.handleresult() == Constant::RejectApplication) return;
      if (!invitation) return player.Refuse(Events::GroupInviteResp, NotPossible);
      // May be null. AnswerInvitation then notifies nobody.
      Player* inviter = player.GetWorld().players.Find(invitation.mapped().from);
      const Refusal refusal =
          AnswerInvitation(player, inviter, request.groupid(), request.handleresult());
      if (refusal) player.Refuse(Events::GroupInviteResp, refusal);
    });

const Route setInfo(
    Events::GroupInfoSet, +[](Player& player, const SetGroupInfoReq& request) {
      const GroupInfoForSet& wanted = request.groupinfoforset();
      auto group = Check(player, Events::GroupInfoSet, wanted.groupid(),
                         &MayDo<GroupRolePerm::GroupInfoModify>);
      if (!group) return;
      const auto& rules = GetSocialCfg().ClanCfg.ClanVerifyOption;
      // The rule is optional in the message. If it is missing, the clan keeps its current one,
      // otherwise it must be one of the configured options.
      const bool isRule =
          !wanted.has_needverification() || std::ranges::any_of(rules, [&](const auto& rule) {
            return rule.Option == wanted.needverification().value();
          });
      // Teams have no card to edit, so this is possible only for clans.
      if (!group->IsClan() || !isRule) return player.Refuse(Events::GroupInfoSet, NotPossible);
      if (!IsClanCard(wanted)) return player.Refuse(Events::GroupInfoSet, InvalidGroupCard);
      // Everything has been checked by now, so the card changes completely or not at all.
      group->info.set_groupname(wanted.groupname());
      group->info.set_introduction(wanted.introduction());
      group->info.set_faceurl(wanted.faceurl());
      group->info.set_lang(wanted.lang());
      if (wanted.has_needverification()) {
        group->info.set_needverification(wanted.needverification().value());
      }
      group->Save();
      group->PushInfo();
      group->Note(player, Constant::GroupInfoSetNotification);
    });

// Sets one of the group's switches for its owner and tells all members the new value. `set`
// selects the switch, and `notification` tells the clients which one it was.
template <std::int32_t notification>
void Switch(Player& player, EventName event, const GroupSwitchReq& request,
            void (GroupInfo::*set)(std::int32_t)) {
  auto group = Check(player, event, request.groupid(), &IsOwner);
  if (!group) return;
  const std::int32_t value = request.switch_() ? Constant::SwitchOn : Constant::SwitchOff;
  (group->info.*set)(value);
  group->Save();
  GroupSwitchTips changed;
  changed.set_groupid(request.groupid());
  changed.set_switch_(value);
  changed.set_grouptype(group->info.grouptype());
  changed.set_operationtime(Timers::Now());
  group->NotifyMembers(notification, changed);
}
// While this is on, FindReaders refuses all messages in the group's chat.
const Route mute(
    Events::GroupMuteSwitch, +[](Player& player, const GroupSwitchReq& request) {
      Switch<Constant::GroupMuteSwitchNotification>(player, Events::GroupMuteSwitch, request,
                                                    &GroupInfo::set_muteswitch);
    });
// While this is on, all members of a team can invite others, see CanInvite. Otherwise only the
// owner can.
const Route letInvite(
    Events::GroupInviteSwitch, +[](Player& player, const GroupSwitchReq& request) {
      Switch<Constant::GroupInviteSwitchNotification>(player, Events::GroupInviteSwitch, request,
                                                      &GroupInfo::set_inviteswitch);
    });
// Recommend skips groups where this is off, but the search still finds them.
const Route recommend(
    Events::GroupRecommendSwitch, +[](Player& player, const GroupSwitchReq& request) {
      Switch<Constant::GroupRecommendSwitchNotification>(player, Events::GroupRecommendSwitch,
                                                         request, &GroupInfo::set_recommendswitch);
    });

// Players cannot give or take permissions that they do not have themselves.
const Route setRole(
    Events::GroupMemberInfoSet, +[](Player& player, const SetGroupMemberInfoReq& request) {
      constexpr auto event = Events::GroupMemberInfoSet;
      auto group =
          Check(player, event, request.groupid(), &MayDo<GroupRolePerm::GroupMemberRoleModify>);
      if (!group || !request.has_rolelevel()) return;
      const Player* other = player.GetWorld().players.Find(request.userid());
      // Points into the loaded group, so changing the role below changes what Save stores.
      Group::Member* member = group->FindMember(request.userid());
      const RoleInfo* role = group->FindRole(request.rolelevel().value());
      // The member may have left, or the role may have been deleted, at the same moment.
      if (!other || !member || !role) return player.Refuse(event, NotPossible);
      const std::uint32_t own = group->GetPower(player);
      // Powers are bits. Both the new role and the current role of the other member must lie
      // within the player's own powers. With own = 7, giving a role with 5 to a member with 8
      // yields (5 | 8) & ~7 = 8, so it is refused. Ownership cannot be given this way, only by
      // `transfer`.
      if (other == &player || group->IsOwner(*other) || role->roleid() == GroupRole::GroupOwner ||
          ((role->rolepower() | group->GetPower(*other)) & ~own)) {
        return player.Refuse(event, NotAllowed);
      }
      member->set_rolelevel(role->roleid());
      group->Save();
      GroupMemberInfoSetTips changed;
      changed.set_groupid(request.groupid());
      changed.set_operationtime(Timers::Now());
      *changed.mutable_changeduser() = group->MakeMember(*member);
      group->NotifyMembers(Constant::GroupMemberInfoSetNotification, changed);
    });

// A template, because the messages for added and updated roles are different types with the same
// fields.
template <class Tips>
void PushRole(const Group& group, const RoleInfo& role, std::int32_t notification) {
  Tips tips;
  tips.set_groupid(group.info.groupid());
  *tips.mutable_roleinfo() = role;
  tips.set_operationtime(Timers::Now());
  group.NotifyMembers(notification, tips);
}

const Route addRole(
    Events::GroupRoleAdd, +[](Player& player, const GroupRoleAddReq& request) {
      auto group = Check(player, Events::GroupRoleAdd, request.groupid(), &IsOwner);
      if (!group) return;
      auto& roles = *group->info.mutable_grouprole()->mutable_roleinfo();
      if (!group->IsClan() || !IsRoleName(request.roleinfo().rolename()) ||
          roles.size() >= GetSocialCfg().ClanCfg.ClanRoleLimit) {
        return player.Refuse(Events::GroupRoleAdd, NotPossible);
      }
      // Takes the highest id plus 1, but at least GroupCustom, so the id differs from those of all
      // existing roles. Members refer to their role by this id.
      std::int32_t id = GroupRole::GroupCustom;
      for (const RoleInfo& role : roles) id = std::max(id, role.roleid() + 1);
      RoleInfo& role = *roles.Add();
      // The new role gets just an id and a name. The owner sets its powers with `updateRole`.
      role.set_roleid(id);
      role.set_rolename(request.roleinfo().rolename());
      group->Save();
      PushRole<GroupRoleAddedTips>(*group, role, Constant::GroupRoleAdded);
    });
const Route updateRole(
    Events::GroupRoleUpdate, +[](Player& player, const GroupRoleUpdateReq& request) {
      // Four bits, one for each power. Higher bits from the client are dropped: 21 & 15 = 5.
      constexpr std::uint32_t AllPower = 15;
      auto group = Check(player, Events::GroupRoleUpdate, request.groupid(), &IsOwner);
      RoleInfo* role = group ? group->FindRole(request.roleinfo().roleid()) : nullptr;
      // Covers both a refused check, which has been reported already, and an unknown role, which
      // gets no answer.
      if (!role) return;
      const std::string& name = request.roleinfo().rolename();
      // An empty name is accepted and stored as it is. Other names follow the same rule as in
      // `addRole`.
      if (!name.empty() && !IsRoleName(name)) {
        return player.Refuse(Events::GroupRoleUpdate, NotPossible);
      }
      role->set_rolename(name);
      // A role that is marked as not editable keeps its powers, but its name can change.
      if (!role->noteditable()) role->set_rolepower(request.roleinfo().rolepower() & AllPower);
      group->Save();
      PushRole<GroupRoleUpdateTips>(*group, *role, Constant::GroupRoleUpdated);
    });

}  // namespace
}  // namespace racer::server
