#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "net/ws/pb.h"
#include "social/groups/local_group.h"

namespace racer::social {

// Stores the player's groups in the database, and groups that the player has viewed in memory.
class GroupDB {
 public:
  static std::string MakeId(const std::string& groupId, const std::string& userId);
  static std::string MakeId(const std::string& groupId, std::int32_t roleId);

  // Return applications to join, the oldest first.
  static std::vector<LocalAdminGroupRequest> GetAdminGroupApplication();
  static std::vector<LocalAdminGroupRequest> GetAdminGroupApplicationByGroupID(
      const std::string& groupId, bool onlyUnHandled);
  // Whether the user has an unanswered application.
  static bool IsApplicant(const std::string& groupId, const std::string& userId);
  static std::vector<LocalAdminGroupRequest> GetAdminGroupApplicationByGroupType(
      GroupType groupType, bool onlyUnHandled);

  static std::vector<LocalGroup> GetJoinedGroupList();
  static std::vector<LocalGroup> GetJoinedGroupListByType(GroupType groupType);
  // Returns the player's clan or team.
  static std::optional<LocalGroup> GetJoinedGroupByType(GroupType groupType);
  static std::optional<LocalGroup> GetJoinedGroup(const std::string& groupId);

  static bool IsGroupMember(const std::string& groupId, const std::string& userId) {
    return GetGroupMemberInfo(groupId, userId).has_value();
  }
  static std::optional<LocalGroupMember> GetGroupMemberInfo(const std::string& groupId,
                                                            const std::string& userId);
  static std::uint32_t GetGroupMemberCount(const std::string& groupId);
  // Returns the leader first. The table has no order, because each change moves a member.
  static std::vector<LocalGroupMember> GetGroupMemberListByGroupID(const std::string& groupId);

  static std::optional<LocalGroupRole> GetGroupRole(const std::string& groupId,
                                                    std::int32_t roleId);
  static std::vector<LocalGroupRole> GetGroupRoleList(const std::string& groupId);
  static std::map<std::int32_t, LocalGroupRole> GetGroupRoleDict(const std::string& groupId);

  // Do nothing if there is no such row.
  static void UpdateItem(const LocalGroup& group);
  static void UpdateItem(const LocalGroupMember& member);
  static void InsertOrReplace(const LocalGroup& group);
  static void InsertOrReplace(const LocalGroupMember& member);
  static void InsertOrReplace(const LocalGroupRole& role);
  static void InsertOrReplace(const LocalAdminGroupRequest& request);
  static void DeleteItem(const LocalGroup& group);
  static void DeleteItem(const LocalGroupMember& member);
  static void DeleteMember(const std::string& groupId, const std::string& userId);
  static void DeleteAllMembers(const std::string& groupId);
  // Replaces all stored applications.
  static void ReplaceApplications(const std::vector<LocalAdminGroupRequest>& requests);
  static void DeleteApplications(const std::string& groupId);

  // The cache of viewed groups, including those that the player is in. Kept in memory until the
  // game ends. Records without an ID are ignored.
  static void SaveGroupInfoCache(const pb::GroupInfo& group);
  static void SaveGroupInfoCache(LocalGroup group, std::vector<LocalGroupRole> roles);
  static std::optional<LocalGroupFull> LoadGroupInfoCache(const std::string& groupId);
  // Replaces all cached members of the group to which the first entry belongs.
  static void SaveGroupMemberInfoCache(const std::vector<LocalGroupMember>& members);
  static void SaveGroupMemberInfoCache(const std::string& groupId,
                                       const pb::GroupMemberFullInfo& member);
  static void SaveGroupMemberInfoCache(const LocalGroupMember& member);
  static void ClearGroupMemberInfoCache(const std::string& groupId);
  static std::optional<LocalGroupMember> LoadGroupMemberInfoCache(const std::string& groupId,
                                                                  const std::string& userId);
  static std::vector<LocalGroupMember> LoadGroupMemberInfoCache(const std::string& groupId);

 private:
  static inline std::map<std::string, LocalGroupFull> GroupCacheDict;
  static inline std::map<std::string, std::map<std::string, LocalGroupMember>> MemberCacheDict;
};

}  // namespace racer::social
