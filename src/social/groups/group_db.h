#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "net/ws/pb.h"
#include "social/groups/local_group.h"

namespace racer::social {

// The player's groups in his database, and in memory those that he has only looked at.
class GroupDB {
 public:
  static std::string MakeId(const std::string& groupId, const std::string& userId);
  static std::string MakeId(const std::string& groupId, std::int32_t roleId);

  // Requests to join, the oldest first.
  static std::vector<LocalAdminGroupRequest> GetAdminGroupApplication();
  static std::vector<LocalAdminGroupRequest> GetAdminGroupApplicationByGroupID(
      const std::string& groupId, bool onlyUnHandled);
  // Whether he waits for an answer.
  static bool IsApplicant(const std::string& groupId, const std::string& userId);
  static std::vector<LocalAdminGroupRequest> GetAdminGroupApplicationByGroupType(
      GroupType groupType, bool onlyUnHandled);

  static std::vector<LocalGroup> GetJoinedGroupList();
  static std::vector<LocalGroup> GetJoinedGroupListByType(GroupType groupType);
  // The player's clan or team.
  static std::optional<LocalGroup> GetJoinedGroupByType(GroupType groupType);
  static std::optional<LocalGroup> GetJoinedGroup(const std::string& groupId);

  static bool IsGroupMember(const std::string& groupId, const std::string& userId) {
    return GetGroupMemberInfo(groupId, userId).has_value();
  }
  static std::optional<LocalGroupMember> GetGroupMemberInfo(const std::string& groupId,
                                                            const std::string& userId);
  static std::uint32_t GetGroupMemberCount(const std::string& groupId);
  static std::vector<LocalGroupMember> GetGroupMemberListByGroupID(const std::string& groupId);

  static std::optional<LocalGroupRole> GetGroupRole(const std::string& groupId,
                                                    std::int32_t roleId);
  static std::vector<LocalGroupRole> GetGroupRoleList(const std::string& groupId);
  static std::map<std::int32_t, LocalGroupRole> GetGroupRoleDict(const std::string& groupId);

  // Nothing happens when there is no such row.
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
  // The requests are all that there are.
  static void ReplaceApplications(const std::vector<LocalAdminGroupRequest>& requests);
  static void DeleteApplications(const std::string& groupId);

  // Groups that the player looked at, whether he is in them or not. They are kept as long as the
  // program runs. Records without an id are passed over.
  static void SaveGroupInfoCache(const pb::GroupInfo& group);
  static void SaveGroupInfoCache(LocalGroup group, std::vector<LocalGroupRole> roles);
  static std::optional<LocalGroupFull> LoadGroupInfoCache(const std::string& groupId);
  // A list takes the place of what was known of the first one's group.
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
