#pragma once

#include <optional>

#include "net/ws/pb.h"
#include "social/groups/local_group.h"

namespace racer::social {

// The permissions of a role, as bit positions in RolePower.
enum class GroupRolePerm {
  GroupApplication = 0,       // accept new members
  GroupKick = 1,              // remove members
  GroupMemberRoleModify = 2,  // change the roles of members
  GroupInfoModify = 3         // change name, badge and rules
};

// Reads and changes the permissions and names of roles.
struct GroupRoleUtil {
  // Returns the leader first, then members with other roles, then all others. Equal members are in
  // the order in which they joined.
  static std::vector<LocalGroupMember> SortMembers(std::vector<LocalGroupMember> members);

  static bool QueryPermission(const LocalGroupRole& groupRole, GroupRolePerm rolePerm);
  static void ModifyPermission(LocalGroupRole& groupRole, GroupRolePerm rolePerm, bool enable);
  // Returns the permissions that the role editor shows.
  static std::vector<GroupRolePerm> GetEditablePermissions();

  // Returns the role's own name, or the default name for its ID. Roles created by members have no
  // default name.
  static std::string GetRoleName(const std::optional<LocalGroupRole>& groupRole);
  static std::string GetRoleName(const pb::RoleInfo& role);
  static std::string GetRoleName(std::int32_t role);
  static std::string GetPermName(GroupRolePerm permission);
  static std::string GetPermDescription(GroupRolePerm permission);
};

}  // namespace racer::social
