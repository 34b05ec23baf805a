/*
 * Reads and changes role permissions as bits of RolePower, sorts members by role, and finds the
 * texts for roles and permissions. A role's own name wins; without one, the overload that takes a
 * number supplies the localised default.
 */
#include "social/groups/group_role_util.h"

#include "engine/data/localisation.h"

namespace racer::social {

using engine::Localise;

namespace {

// GroupInfoModify is 3, so its bit is 8. The remainder keeps the shift below 32, since shifting by
// the full width or more is undefined.
constexpr std::uint32_t BitOf(GroupRolePerm permission) {
  return 1u << (static_cast<std::uint32_t>(permission) % 32);
}

}  // namespace

std::vector<LocalGroupMember> GroupRoleUtil::SortMembers(std::vector<LocalGroupMember> members) {
  // False sorts before true, so ordinary members go last although custom roles have higher IDs:
  // 99, 101, 50, 1 becomes 1, 50, 101, 99.
  std::ranges::stable_sort(members, {}, [](const LocalGroupMember& member) {
    return std::tuple(member.RoleLevel == GroupRole::GroupMember, member.RoleLevel,
                      member.JoinTime);
  });
  return members;
}

bool GroupRoleUtil::QueryPermission(const LocalGroupRole& groupRole, GroupRolePerm rolePerm) {
  return groupRole.RolePower & BitOf(rolePerm);
}

void GroupRoleUtil::ModifyPermission(LocalGroupRole& groupRole, GroupRolePerm rolePerm,
                                     bool enable) {
  // Clearing first makes the result independent of the old state, and other bits stay. Disabling
  // GroupKick turns 11 into 9.
  groupRole.RolePower &= ~BitOf(rolePerm);
  if (enable) groupRole.RolePower |= BitOf(rolePerm);
}

std::vector<GroupRolePerm> GroupRoleUtil::GetEditablePermissions() {
  return {GroupRolePerm::GroupApplication, GroupRolePerm::GroupKick,
          GroupRolePerm::GroupMemberRoleModify, GroupRolePerm::GroupInfoModify};
}

std::string GroupRoleUtil::GetRoleName(const std::optional<LocalGroupRole>& groupRole) {
  if (!groupRole) return "";
  return groupRole->RoleName.empty() ? GetRoleName(groupRole->RoleId) : groupRole->RoleName;
}

std::string GroupRoleUtil::GetRoleName(const pb::RoleInfo& role) {
  return role.rolename().empty() ? GetRoleName(role.roleid()) : role.rolename();
}

std::string GroupRoleUtil::GetRoleName(std::int32_t role) {
  switch (role) {
    case GroupRole::GroupOwner:
      return Localise("label_club_owner");
    case GroupRole::GroupManager:
      return Localise("label_club_manager");
    case GroupRole::GroupMember:
      return Localise("label_club_one_member");
    // A custom role, such as 101, ends here if it has no name of its own.
    default:
      return "";
  }
}

// The enum's number is part of the key: GroupKick gives "guild_permission_name_1". Renumbering the
// enum would change the texts as well as the bits.
std::string GroupRoleUtil::GetPermName(GroupRolePerm permission) {
  return Localise(fmt::format("guild_permission_name_{}", static_cast<int>(permission)));
}

std::string GroupRoleUtil::GetPermDescription(GroupRolePerm permission) {
  return Localise(fmt::format("guild_permission_desc_{}", static_cast<int>(permission)));
}

}  // namespace racer::social
