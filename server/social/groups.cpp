/*
 * Keeps clans and teams in the world's store and changes their membership. Callers load a group by
 * id or through a player, which yields a separate copy, change that copy and write it back with
 * Save. Save also keeps the name index and, for clans, the trophy total and ranking in step, or
 * deletes the stored group once nobody is left in it. A player's own state holds a group id per
 * type, so joining, leaving and kicking have to update both sides before they notify members and
 * add a chat notice.
 */
#include "server/social/groups.h"

#include <algorithm>
#include <boost/json.hpp>
#include <map>

#include "engine/base/find_value.h"
#include "net/push/ws_client_events.h"
#include "proto/message_json.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/route.h"
#include "server/server_data.h"
#include "server/social/chat.h"
#include "server/social/friends.h"
#include "server/social/initial_groups.h"
#include "server/social/notify.h"
#include "server/world.h"
#include "social/base/constant.h"
#include "social/chat/chat_const.h"

namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;
using social::ChatConst;
using social::Constant;
using social::GroupRole;
using social::GroupRolePerm;
using social::GroupType;

namespace {

// Has the four lowest bits set, one for each permission from 0 to 3 as MayDo tests them.
constexpr std::uint32_t AllPower = 15;
constexpr const char *Files = "groups", *Ranks = "clans";

// The result is a key in the players' state and a prefix in the store, as in "clanNames", so
// changing these words would orphan saved data.
const char* GetKind(GroupType type) { return type == GroupType::Clan ? "clan" : "team"; }

// Parses the text of each message again so that it is stored as nested JSON and not as a quoted
// string.
template <class Message>
json::array Write(const std::vector<Message>& messages) {
  json::array list;
  for (const Message& message : messages) list.push_back(json::parse(ToJson(message)));
  return list;
}
template <class Message>
std::vector<Message> Read(const json::value& list) {
  std::vector<Message> messages;
  for (const json::value& entry : list.as_array()) {
    // Adds an empty message first and fills it in place. The stored order is kept, which matters
    // because the first member can inherit the group.
    FromStoredJson(json::serialize(entry), messages.emplace_back());
  }
  return messages;
}

// Returns a reference into the store, so writing to the object changes the stored group. A deleted
// group leaves an object without "info".
json::object& GetFile(World& world, const std::string& groupId) {
  return world.store.Get(Files, groupId, [&] { return MakeInitialGroup(groupId); });
}

json::object& GetNames(World& world, GroupType type) {
  return world.store.Get("world", fmt::format("{}Names", GetKind(type)),
                         [type] { return GetInitialGroupNames(type); });
}

// Returns the ids of the player's groups, by type. The id is empty after the player has left the
// group. A scripted player without an entry is still in their initial group.
std::map<std::string, std::string>& GetGroups(Player& player) {
  return GetState<std::map<std::string, std::string>>(player, Files);
}

void SetGroup(Player& player, const Group& group, const std::string& groupId) {
  GetGroups(player)[GetKind(static_cast<GroupType>(group.info.grouptype()))] = groupId;
}

// Takes the player out of both sides, the group's member list and the player's own state. If this
// was the last member, Save deletes the group.
void Remove(Group& group, Player& player) {
  std::erase_if(group.members, [&](const Group::Member& member) {
    return member.userinfo().userid() == player.GetUserId();
  });
  // Stores an empty id and does not erase the entry, because FindOf would take a missing entry to
  // mean that the player is still in their initial group.
  SetGroup(player, group, "");
  ForgetConversation(player, group.info.groupid());
  group.Save();
  if (group.IsClan()) group.PushInfo();
}

// The groups that have removed the player, with the time.
NumbersById& GetKicks(Player& player) { return GetState<NumbersById>(player, "thrownOut"); }
// The absolute difference also expires moments that lie a day or more in the future, for example
// after the clock was set back. Exactly one day counts as past.
bool IsPast(const NumbersById::value_type& moment) {
  return std::abs(Timers::Now() - moment.second) >= Day;
}
MemberKickedTips MakeKickedTips(const Player& player, const std::string& groupId) {
  MemberKickedTips kicked;
  kicked.set_groupid(groupId);
  kicked.add_kickeduserlist(player.GetUserId());
  kicked.set_operationtime(Timers::Now());
  return kicked;
}

// Repeats the notifications about groups that have removed the player. The player may have been
// offline, and the game keeps a group until it is notified.
const LoginStep pushKicks(
    9, +[](Player& player) {
      NumbersById& groups = GetKicks(player);
      for (const auto& [groupId, since] : groups) {
        Notify(player, Events::GroupNotification, Constant::MemberKickedNotification,
               MakeKickedTips(player, groupId));
      }
      // Runs after the loop, so a removal older than a day is still told at this login before it
      // is dropped.
      std::erase_if(groups, &IsPast);
    });

// Updates the trophies of the player's clan, which are the sum of its members' trophies.
void CountTrophies(Player& player) {
  auto clan = Group::FindOf(player, GroupType::Clan);
  if (!clan) return;
  // Save adds up the trophies again, so nothing needs to be passed in. It has to come before
  // PushInfo, which sends the total that Save puts into info.
  clan->Save();
  clan->PushInfo();
}
const BalanceStep trophies(ResType::Trophy, &CountTrophies);

void AddRole(Group::Info& info, std::int32_t roleId, std::uint32_t power, bool isFixed) {
  RoleInfo& role = *info.mutable_grouprole()->add_roleinfo();
  role.set_roleid(roleId);
  role.set_rolepower(power);
  role.set_noteditable(isFixed);
}

// Ids are never reused, so that no group gets the chat of an earlier group.
std::string MakeGroupId(World& world) {
  constexpr std::int64_t First = 810'000;
  json::value& last = world.store.Get("world", "groupIds")["last"];
  // The first group gets 810000, because the stored value is still null, and the next one 810001.
  // Since last is a reference, the assignment also updates the store.
  last = last.is_int64() ? last.get_int64() + 1 : First;
  return std::to_string(last.get_int64());
}

}  // namespace

// Copies the wanted data and then overwrites what the server decides, such as id, owner and times.
// Unlike Enter, this does not remove the owner from a former group of the same type, so that has
// to happen first.
Group::Group(Player& owner, const Info& wanted) : info(wanted), world(owner.GetWorld()) {
  info.set_groupid(MakeGroupId(world));
  info.set_owneruserid(owner.GetUserId());
  info.set_creatoruserid(owner.GetUserId());
  info.set_createtime(static_cast<std::uint32_t>(Timers::Now()));
  info.set_inviteswitch(Constant::SwitchOn);
  info.set_recommendswitch(Constant::SwitchOn);
  if (IsClan()) {
    AddRole(info, GroupRole::GroupOwner, AllPower, true);
    // Managers get every permission but number 2: 15 without the bit of value 4 is 11. This role
    // stays editable, while those of owner and member are fixed.
    AddRole(info, GroupRole::GroupManager, AllPower & ~(1u << 2), false);
    AddRole(info, GroupRole::GroupMember, 0, true);
  }
  Member& member = members.emplace_back();
  member.set_groupid(info.groupid());
  member.mutable_userinfo()->set_userid(owner.GetUserId());
  member.set_rolelevel(GroupRole::GroupOwner);
  member.set_jointime(static_cast<std::int32_t>(Timers::Now()));
  // The owner's state refers to the new id from here on, although the group can be found only
  // after Save.
  SetGroup(owner, *this, info.groupid());
}

// Gives a separate copy on each call. Two copies of one group do not see each other's changes, and
// the one saved last wins.
std::optional<Group> Group::Find(World& world, const std::string& groupId) {
  if (groupId.empty()) return std::nullopt;
  const json::object& file = GetFile(world, groupId);
  if (!file.contains("info")) return std::nullopt;
  Group group(world);
  FromStoredJson(json::serialize(file.at("info")), group.info);
  group.members = Read<Member>(file.at("members"));
  group.requests = Read<Request>(file.at("requests"));
  // The cleanup affects only this copy. It reaches the store when a caller saves the group.
  return group.ForgetDeleted() ? std::optional(std::move(group)) : std::nullopt;
}

// Removes members and applicants whose accounts no longer exist. If the owner is one of them, the
// next member becomes the owner.
bool Group::ForgetDeleted() {
  const auto isGone = [&](const auto& one) { return !world.players.Find(one.userinfo().userid()); };
  std::erase_if(members, isGone);
  std::erase_if(requests, isGone);
  if (members.empty()) return false;
  // Also catches an owner who still has an account but is no longer a member. With members B and C
  // left and A as the owner, B takes over.
  if (FindMember(info.owneruserid())) return true;
  info.set_owneruserid(members.front().userinfo().userid());
  members.front().set_rolelevel(GroupRole::GroupOwner);
  return true;
}

std::optional<Group> Group::FindOf(Player& player, GroupType type) {
  const auto& groups = ReadState<std::map<std::string, std::string>>(player, Files);
  const auto* const own = engine::FindValue(groups, GetKind(type));
  // An entry with an empty id makes Find return nothing, whereas a missing entry leads to the
  // initial group.
  auto group = Find(player.GetWorld(), own ? *own : FindInitialGroup(player.GetUserId(), type));
  // The member list decides. The initial group may have lost the player, or the player's entry may
  // be outdated. Callers can therefore rely on FindMember succeeding for this player.
  if (group && !group->FindMember(player.GetUserId())) return std::nullopt;
  return group;
}

bool Group::IsFull() const {
  const std::size_t limit = IsClan() ? GetSocialCfg().ClanCfg.ClanMemberLimit
                                     : GetServerData<"clans.json", "teamLimit">().as_int64();
  return members.size() >= limit;
}

// The pointer leads into members, so adding or erasing a member invalidates it.
Group::Member* Group::FindMember(const std::string& userId) {
  const auto found = std::ranges::find_if(
      members, [&](const Member& member) { return member.userinfo().userid() == userId; });
  return found == members.end() ? nullptr : &*found;
}

Group::Request* Group::FindRequest(const std::string& userId) {
  const auto found = std::ranges::find_if(
      requests, [&](const Request& request) { return request.userinfo().userid() == userId; });
  return found == requests.end() ? nullptr : &*found;
}

// Cannot be const, because mutable_grouprole creates an empty role list in info if there is none.
RoleInfo* Group::FindRole(std::int32_t roleId) {
  for (RoleInfo& role : *info.mutable_grouprole()->mutable_roleinfo()) {
    if (role.roleid() == roleId) return &role;
  }
  return nullptr;
}

std::uint32_t Group::GetPower(const Player& player) {
  // The owner does not depend on the role list, which is why this also works in teams, where the
  // constructor adds no roles.
  if (IsOwner(player)) return AllPower;
  const Member* member = FindMember(player.GetUserId());
  const RoleInfo* role = member ? FindRole(member->rolelevel()) : nullptr;
  // Players who are not members, and members whose role is not in the list, have no permissions.
  return role ? role->rolepower() : 0;
}

bool Group::MayDo(const Player& player, GroupRolePerm permission) {
  // For a manager with power 11, permission 2 gives 11 & 4, which is 0 and thus false, while
  // permission 3 gives 11 & 8, which is true.
  return GetPower(player) & (1u << static_cast<int>(permission));
}

std::vector<Player*> Group::GetPlayers() const {
  std::vector<Player*> players;
  for (const Member& member : members) {
    // Skips members without an account, so the result can be shorter than members. The order stays
    // the same.
    if (Player* player = world.players.Find(member.userinfo().userid())) players.push_back(player);
  }
  return players;
}

std::vector<Player*> Group::GetApprovers() {
  std::vector<Player*> doorkeepers = GetPlayers();
  std::erase_if(doorkeepers, [&](const Player* player) {
    return !MayDo(*player, GroupRolePerm::GroupApplication);
  });
  return doorkeepers;
}

// Member count and rank are worked out for each call and not stored. The rank follows the ranking
// that Save updates, so changes should be saved before this is sent.
Group::Info Group::MakeInfo() const {
  Info whole = info;
  whole.set_membercount(static_cast<std::uint32_t>(members.size()));
  if (IsClan()) {
    whole.set_rank(static_cast<std::int32_t>(world.GetRanking(Ranks).GetRank(info.groupid())));
  }
  return whole;
}

Group::Member Group::MakeMember(const Member& member) const {
  Member whole = member;
  // If the account is gone, the result keeps just the stored data.
  if (Player* player = world.players.Find(member.userinfo().userid())) {
    *whole.mutable_userinfo() = GetUserInfo(*player);
  }
  return whole;
}

Group::Request Group::MakeRequest(const Request& request) const {
  Request whole = request;
  *whole.mutable_groupinfo() = MakeInfo();
  if (Player* player = world.players.Find(request.userinfo().userid())) {
    *whole.mutable_userinfo() = GetUserInfo(*player);
  }
  return whole;
}

google::protobuf::RepeatedPtrField<Group::Member> Group::MakeMembers() const {
  google::protobuf::RepeatedPtrField<Member> whole;
  for (const Member& member : members) *whole.Add() = MakeMember(member);
  return whole;
}

void Group::NotifyMembers(std::int32_t type, const google::protobuf::Message& detail,
                          const Player* except) const {
  for (Player* player : GetPlayers()) {
    // Comparing addresses is enough, as both pointers refer to the player objects that the world
    // holds.
    if (player != except) Notify(*player, Events::GroupNotification, type, detail);
  }
}

void Group::PushInfo(const Player* newcomer) const {
  GroupInfoSetTips changed;
  *changed.mutable_group() = MakeInfo();
  NotifyMembers(Constant::GroupInfoSetNotification, changed, newcomer);
}

void Group::Note(Player& player, std::int32_t type) const {
  const std::int32_t session = IsClan() ? ChatConst::ClanChatType : ChatConst::TeamChatType;
  MsgData notice = MakeMessage(player, info.groupid(), session, type, "");
  notice.set_msgfrom(ChatConst::SysMsgType);
  // Limits the rate, because a player may join and leave without end.
  NotifyRateLimited(player, "deed in " + info.groupid(), [&world = world, notice] {
    if (const auto group = Find(world, notice.groupid())) Deliver(notice, group->GetPlayers());
  });
}

// Deletes the group if it has no members.
void Group::Save() {
  const auto type = static_cast<GroupType>(info.grouptype());
  json::object& file = GetFile(world, info.groupid());
  if (members.empty()) {
    // Without "info", Find treats the group as missing.
    file.clear();
    // Marks an initial group, so that it is not created again.
    if (!MakeInitialGroup(info.groupid()).empty()) file["isGone"] = true;
    GetNames(world, type).erase(info.groupid());
    if (IsClan()) world.GetRanking(Ranks).Remove(info.groupid());
    return;
  }
  if (IsClan()) {
    // Has to happen before info is written below, so that the stored trophies match the ranking.
    std::int64_t trophies = 0;
    for (Player* player : GetPlayers()) trophies += GetBalance(*player, ResType::Trophy);
    info.set_trophy(static_cast<std::int32_t>(trophies));
    world.GetRanking(Ranks).Set(info.groupid(), trophies);
  }
  file["info"] = json::parse(ToJson(info));
  file["members"] = Write(members);
  file["requests"] = Write(requests);
  // Written on every save, so a changed name also reaches the index.
  GetNames(world, type)[info.groupid()] = info.groupname();
}

void UpdateGroups(Player& player) {
  for (const GroupType type : {GroupType::Clan, GroupType::Team}) {
    auto group = Group::FindOf(player, type);
    if (!group) continue;
    GroupMemberInfoSetTips changed;
    changed.set_groupid(group->info.groupid());
    changed.set_operationtime(Timers::Now());
    *changed.mutable_changeduser() = group->MakeMember(*group->FindMember(player.GetUserId()));
    // Leaves out the player, whose own data this is.
    group->NotifyMembers(Constant::GroupMemberInfoSetNotification, changed, &player);
  }
}

// The player must not be in this group yet: Leave works on another copy, so their old entry would
// remain in this one.
void Enter(Group& group, Player& player) {
  const auto type = static_cast<GroupType>(group.info.grouptype());
  // Must come before SetGroup below, because leaving sets the player's entry for this type to an
  // empty id.
  if (auto former = Group::FindOf(player, type)) Leave(*former, player);
  std::erase_if(group.requests, [&](const Group::Request& request) {
    return request.userinfo().userid() == player.GetUserId();
  });
  Group::Member& member = group.members.emplace_back();
  member.set_groupid(group.info.groupid());
  member.mutable_userinfo()->set_userid(player.GetUserId());
  member.set_rolelevel(GroupRole::GroupMember);
  member.set_jointime(static_cast<std::int32_t>(Timers::Now()));
  SetGroup(player, group, group.info.groupid());
  // Otherwise the next login would tell the game again that this group has removed the player.
  GetKicks(player).erase(group.info.groupid());
  group.Save();

  MemberEnterTips entered;
  entered.set_groupid(group.info.groupid());
  entered.set_grouptype(group.info.grouptype());
  entered.set_operationtime(Timers::Now());
  *entered.mutable_entrantuser() = group.MakeMember(group.members.back());
  // The new member is already in the list and receives this too. PushInfo then leaves them out.
  group.NotifyMembers(Constant::MemberEnterNotification, entered);
  if (group.IsClan()) group.PushInfo(&player);
  group.Note(player, Constant::MemberEnterNotification);
  // Runs last, when the player's request to this clan has already been erased and saved.
  if (group.IsClan()) WithdrawRequests(player);
}

// If the owner leaves, another member becomes the owner.
void Leave(Group& group, Player& player) {
  // A sole owner has no successor. Remove then empties the group and Save deletes it.
  if (group.IsOwner(player) && group.members.size() > 1) {
    const std::vector<Player*> players = group.GetPlayers();
    // The comparison serves as an index: it is 1 if the leaving owner comes first, else 0. From A,
    // B, C with the owner A this picks B, and from B, A it also picks B.
    TransferOwnership(group, player, *players[players[0] == &player]);
  }
  MemberQuitTips quit;
  quit.set_groupid(group.info.groupid());
  quit.set_userid(player.GetUserId());
  quit.set_grouptype(group.info.grouptype());
  quit.set_operationtime(Timers::Now());
  // Sent before Remove, so that the leaving player is told as well. The chat notice comes
  // afterwards and goes to those who remain.
  group.NotifyMembers(Constant::MemberQuitNotification, quit);
  Remove(group, player);
  group.Note(player, Constant::MemberQuitNotification);
}

// Unlike Leave, this does not choose a new owner first, so it is meant for members other than the
// owner.
void Kick(Group& group, Player& player) {
  MemberKickedTips kicked = MakeKickedTips(player, group.info.groupid());
  kicked.set_grouptype(group.info.grouptype());
  group.NotifyMembers(Constant::MemberKickedNotification, kicked);
  Remove(group, player);
  // Lets pushKicks repeat the notification at later logins and WasKickedFrom recognize the player
  // for a day.
  GetKicks(player)[group.info.groupid()] = Timers::Now();
  group.Note(player, Constant::MemberKickedNotification);
}

bool WasKickedFrom(Player& player, const std::string& groupId) {
  const auto& groups = ReadState<NumbersById>(player, "thrownOut");
  const auto found = groups.find(groupId);
  // Checks the age here as well, because old entries stay until the player's next login.
  return found != groups.end() && !IsPast(*found);
}

void LeaveGroups(Player& player) {
  for (const GroupType type : {GroupType::Clan, GroupType::Team}) {
    if (auto group = Group::FindOf(player, type)) Leave(*group, player);
  }
}

// Both players must be members, since the results of FindMember are used without a check. The two
// references stay valid because Save does not change the member list.
void TransferOwnership(Group& group, Player& owner, const Player& successor) {
  Group::Member &former = *group.FindMember(owner.GetUserId()),
                &next = *group.FindMember(successor.GetUserId());
  // A former clan owner keeps the powers of a manager. In a team they become an ordinary member
  // without permissions.
  former.set_rolelevel(group.IsClan() ? GroupRole::GroupManager : GroupRole::GroupMember);
  next.set_rolelevel(GroupRole::GroupOwner);
  group.info.set_owneruserid(successor.GetUserId());
  group.Save();
  GroupOwnerTransferredTips transferred;
  transferred.set_groupid(group.info.groupid());
  transferred.set_grouptype(group.info.grouptype());
  transferred.set_operationtime(Timers::Now());
  *transferred.mutable_opuser() = group.MakeMember(former);
  *transferred.mutable_newgroupowner() = group.MakeMember(next);
  group.NotifyMembers(Constant::GroupOwnerTransferredNotification, transferred);
  group.Note(owner, Constant::GroupOwnerTransferredNotification);
}

const json::object& GetGroupNames(World& world, GroupType type) { return GetNames(world, type); }

// Sets an empty clan id for a player without a clan and leaves the other fields alone. The member
// entry is the stored one, with id, role and join time but no name.
void FillClan(Player& player, UserInfo& user) {
  auto clan = Group::FindOf(player, GroupType::Clan);
  user.set_clanid(clan ? clan->info.groupid() : "");
  if (!clan) return;
  *user.mutable_groupinfo() = clan->MakeInfo();
  *user.mutable_opuser() = *clan->FindMember(player.GetUserId());
}

}  // namespace racer::server
