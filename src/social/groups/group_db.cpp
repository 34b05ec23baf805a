/*
 * Reads and writes groups, members, roles and applications in database tables, and keeps a
 * separate cache in two static maps. The two stores do not feed each other here: what is saved in
 * the cache does not appear in the table queries, and the reverse. Single members, roles and
 * applications are found by the key from MakeId, and those of a whole group by the GroupID column.
 * No function here calls a listener, so a caller that changes something has to announce it.
 */
#include "social/groups/group_db.h"

#include "engine/base/find_value.h"
#include "net/db/db.h"
#include "social/groups/group_convert.h"
#include "social/groups/group_role_util.h"

namespace racer::social {

using net::DB;

namespace {

// Adds to the conditions that the caller has already set. A HandleResult of 0 means unanswered
// here and in IsApplicant, and the two have to agree, because the application panel lists by one
// and waits by the other. Times of 30, 10 and 20 come back as 10, 20, 30.
std::vector<LocalAdminGroupRequest> Sorted(net::DbQuery<LocalAdminGroupRequest> requests,
                                           bool onlyUnHandled) {
  if (onlyUnHandled) requests.Where("HandleResult = 0");
  return requests.OrderBy("ReqTime").ToList();
}

}  // namespace

// Group "g1" and user "u2" give "g1_u2". Rows are looked up by exactly this text, so with another
// format or order, rows stored earlier would no longer be found.
std::string GroupDB::MakeId(const std::string& groupId, const std::string& userId) {
  return groupId + "_" + userId;
}

std::string GroupDB::MakeId(const std::string& groupId, std::int32_t roleId) {
  return MakeId(groupId, std::to_string(roleId));
}

std::vector<LocalAdminGroupRequest> GroupDB::GetAdminGroupApplication() {
  return Sorted(DB::Query<LocalAdminGroupRequest>(), false);
}

std::vector<LocalAdminGroupRequest> GroupDB::GetAdminGroupApplicationByGroupID(
    const std::string& groupId, bool onlyUnHandled) {
  return Sorted(DB::Query<LocalAdminGroupRequest>().Where("GroupID = ?", groupId), onlyUnHandled);
}

bool GroupDB::IsApplicant(const std::string& groupId, const std::string& userId) {
  // False for a missing record as well as for an answered one, so code that waits for an answer is
  // satisfied by either.
  const auto request = DB::Get<LocalAdminGroupRequest>(MakeId(groupId, userId));
  return request && request->HandleResult == 0;
}

std::vector<LocalAdminGroupRequest> GroupDB::GetAdminGroupApplicationByGroupType(
    GroupType groupType, bool onlyUnHandled) {
  return Sorted(DB::Query<LocalAdminGroupRequest>().Where("GroupType = ?", groupType),
                onlyUnHandled);
}

std::vector<LocalGroup> GroupDB::GetJoinedGroupList() { return DB::Query<LocalGroup>().ToList(); }

std::vector<LocalGroup> GroupDB::GetJoinedGroupListByType(GroupType groupType) {
  return DB::Query<LocalGroup>().Where("GroupType = ?", groupType).ToList();
}

std::optional<LocalGroup> GroupDB::GetJoinedGroupByType(GroupType groupType) {
  // Sets no order, so if several groups of the type are stored, the caller cannot choose which one
  // it gets.
  return DB::Query<LocalGroup>().Where("GroupType = ?", groupType).First();
}

std::optional<LocalGroup> GroupDB::GetJoinedGroup(const std::string& groupId) {
  return DB::Get<LocalGroup>(groupId);
}

std::optional<LocalGroupMember> GroupDB::GetGroupMemberInfo(const std::string& groupId,
                                                            const std::string& userId) {
  return DB::Get<LocalGroupMember>(MakeId(groupId, userId));
}

// Counts the stored rows and does not read the group's MemberCount. The result is 0 until members
// have been stored.
std::uint32_t GroupDB::GetGroupMemberCount(const std::string& groupId) {
  return static_cast<std::uint32_t>(
      DB::Query<LocalGroupMember>().Where("GroupID = ?", groupId).Count());
}

std::vector<LocalGroupMember> GroupDB::GetGroupMemberListByGroupID(const std::string& groupId) {
  return GroupRoleUtil::SortMembers(
      DB::Query<LocalGroupMember>().Where("GroupID = ?", groupId).ToList());
}

std::optional<LocalGroupRole> GroupDB::GetGroupRole(const std::string& groupId,
                                                    std::int32_t roleId) {
  return DB::Get<LocalGroupRole>(MakeId(groupId, roleId));
}

std::vector<LocalGroupRole> GroupDB::GetGroupRoleList(const std::string& groupId) {
  return DB::Query<LocalGroupRole>().Where("GroupID = ?", groupId).ToList();
}

std::map<std::int32_t, LocalGroupRole> GroupDB::GetGroupRoleDict(const std::string& groupId) {
  std::map<std::int32_t, LocalGroupRole> roles;
  // The returned list lives until the loop ends, so its roles can be moved out. If two had the
  // same RoleId, the later one would win.
  for (LocalGroupRole& role : GetGroupRoleList(groupId)) roles[role.RoleId] = std::move(role);
  return roles;
}

void GroupDB::UpdateItem(const LocalGroup& group) { DB::UpdateItem(group); }
void GroupDB::UpdateItem(const LocalGroupMember& member) { DB::UpdateItem(member); }
void GroupDB::InsertOrReplace(const LocalGroup& group) { DB::InsertOrReplace(group); }
void GroupDB::InsertOrReplace(const LocalGroupMember& member) { DB::InsertOrReplace(member); }
void GroupDB::InsertOrReplace(const LocalGroupRole& role) { DB::InsertOrReplace(role); }
void GroupDB::InsertOrReplace(const LocalAdminGroupRequest& request) {
  DB::InsertOrReplace(request);
}
void GroupDB::DeleteItem(const LocalGroup& group) { DB::DeleteItem(group); }
void GroupDB::DeleteItem(const LocalGroupMember& member) { DB::DeleteItem(member); }

void GroupDB::DeleteMember(const std::string& groupId, const std::string& userId) {
  DB::DeletePrimaryKey<LocalGroupMember>(MakeId(groupId, userId));
}

void GroupDB::DeleteAllMembers(const std::string& groupId) {
  DB::Query<LocalGroupMember>().Where("GroupID = ?", groupId).Delete();
}

void GroupDB::ReplaceApplications(const std::vector<LocalAdminGroupRequest>& requests) {
  // Clears the applications of all groups first, so one that is not in the new list disappears,
  // and an empty list leaves the table empty.
  DB::DeleteAll<LocalAdminGroupRequest>();
  DB::InsertOrReplaceAll(requests);
}

void GroupDB::DeleteApplications(const std::string& groupId) {
  DB::Query<LocalAdminGroupRequest>().Where("GroupID = ?", groupId).Delete();
}

void GroupDB::SaveGroupInfoCache(const pb::GroupInfo& group) {
  if (group.groupid().empty()) return;
  SaveGroupInfoCache(GroupConvert::ServerDataToLocal(group),
                     GroupConvert::ServerDataToLocal(group.groupid(), group.grouprole()));
}

void GroupDB::SaveGroupInfoCache(LocalGroup group, std::vector<LocalGroupRole> roles) {
  // The next line moves `group` away before it evaluates the key, so the key needs its own copy.
  const std::string groupId = group.GroupID;
  GroupCacheDict[groupId] = {std::move(group), std::move(roles)};
}

std::optional<LocalGroupFull> GroupDB::LoadGroupInfoCache(const std::string& groupId) {
  const auto* const found = engine::FindValue(GroupCacheDict, groupId);
  return found ? std::optional(*found) : std::nullopt;
}

void GroupDB::SaveGroupMemberInfoCache(const std::vector<LocalGroupMember>& members) {
  // If A and B are cached and the list holds B and C, then B and C remain. An empty list names no
  // group, so it clears nothing.
  if (!members.empty()) ClearGroupMemberInfoCache(members.front().GroupID);
  for (const LocalGroupMember& member : members) SaveGroupMemberInfoCache(member);
}

void GroupDB::SaveGroupMemberInfoCache(const std::string& groupId,
                                       const pb::GroupMemberFullInfo& member) {
  const LocalGroupMember local = GroupConvert::ServerDataToLocal(groupId, member);
  // Checked after the conversion, which may have filled in the group ID from `groupId`.
  if (!local.GroupID.empty() && !local.UserID.empty()) SaveGroupMemberInfoCache(local);
}

void GroupDB::SaveGroupMemberInfoCache(const LocalGroupMember& member) {
  MemberCacheDict[member.GroupID][member.UserID] = member;
}

void GroupDB::ClearGroupMemberInfoCache(const std::string& groupId) {
  MemberCacheDict.erase(groupId);
}

std::optional<LocalGroupMember> GroupDB::LoadGroupMemberInfoCache(const std::string& groupId,
                                                                  const std::string& userId) {
  // Looks up in two steps without operator[], which would add an empty entry for a group that is
  // not cached.
  const auto* const group = engine::FindValue(MemberCacheDict, groupId);
  if (!group) return std::nullopt;
  const auto* const member = engine::FindValue(*group, userId);
  return member ? std::optional(*member) : std::nullopt;
}

std::vector<LocalGroupMember> GroupDB::LoadGroupMemberInfoCache(const std::string& groupId) {
  std::vector<LocalGroupMember> members;
  const auto* const group = engine::FindValue(MemberCacheDict, groupId);
  if (!group) return members;
  // Follows the map, so the members come in the order of their user IDs and not with the leader
  // first.
  for (const auto& [userId, member] : *group) members.push_back(member);
  return members;
}

}  // namespace racer::social
