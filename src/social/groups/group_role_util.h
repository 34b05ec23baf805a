#pragma once

#include <optional>

#include "net/ws/pb.h"
#include "social/groups/local_group.h"

namespace racer::social {

// What a role may allow, as the bits of its power.
enum class GroupRolePerm {
  GroupApplication = 0,       // to let people in
  GroupKick = 1,              // to throw members out
  GroupMemberRoleModify = 2,  // to give members other roles
  GroupInfoModify = 3         // to change name, badge and rules
};

// Powers and names of roles.
struct GroupRoleUtil {
  static bool QueryPermission(const LocalGroupRole& groupRole, GroupRolePerm rolePerm);
  static void ModifyPermission(LocalGroupRole& groupRole, GroupRolePerm rolePerm, bool enable);
  // Those that the editor of roles offers.
  static std::vector<GroupRolePerm> GetEditablePermissions();

  // Its own name, or else that of its id, which is empty for roles made by members.
  static std::string GetRoleName(const std::optional<LocalGroupRole>& groupRole);
  static std::string GetRoleName(const pb::RoleInfo& role);
  static std::string GetRoleName(std::int32_t role);
  static std::string GetPermName(GroupRolePerm permission);
  static std::string GetPermDescription(GroupRolePerm permission);
};

}  // namespace racer::social
