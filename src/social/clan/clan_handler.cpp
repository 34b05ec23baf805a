/*
 * Answers questions about clan rules from the boot configuration, and about the player's own clan
 * from the local database. It keeps no state, so each answer about the clan starts with a new
 * lookup. Role data takes two steps: the member record gives the role's ID, and that ID gives the
 * role with its power.
 */
#include "social/clan/clan_handler.h"

#include "engine/data/localisation.h"
#include "net/config/boot_config_manager.h"
#include "social/groups/group_db.h"

namespace racer::social {

const net::ClanConfig& ClanManager::GetConfig() { return net::BootConfigManager::Social->ClanCfg; }

bool ClanManager::HasPower(std::uint32_t power, GroupRolePerm type) {
  // The permission check takes a role, so a temporary one carries the power.
  LocalGroupRole role;
  role.RolePower = power;
  return GroupRoleUtil::QueryPermission(role, type);
}

std::string ClanManager::GetVerifyText(std::int32_t option) {
  for (const net::OptionData& rule : GetConfig().ClanVerifyOption) {
    if (rule.Option == option) return engine::Localise(rule.OptionDesc);
  }
  return "";
}

std::string ClanManager::GetSlogan(const LocalGroup& clan) {
  return clan.Introduction.empty() ? "..." : clan.Introduction;
}

std::string ClanManager::GetLanguageName(const std::string& code) {
  const engine::Language* const language = engine::FindLanguage(code);
  return language ? std::string(language->ownName) : code;
}

std::optional<LocalGroup> ClanHandler::GetLocalClan() {
  return GroupDB::GetJoinedGroupByType(GroupType::Clan);
}

std::int32_t ClanHandler::GetMemberRole(const std::string& userId) {
  const auto clan = GetLocalClan();
  const auto member = clan ? GroupDB::GetGroupMemberInfo(clan->GroupID, userId) : std::nullopt;
  // A missing member record gives the ordinary role too, so even an owner counts as an ordinary
  // member until the record is stored.
  return member ? member->RoleLevel : GroupRole::GroupMember;
}

std::optional<LocalGroupRole> ClanHandler::GetMemberRoleData(const std::string& userId) {
  const auto clan = GetLocalClan();
  return clan ? GroupDB::GetGroupRole(clan->GroupID, GetMemberRole(userId)) : std::nullopt;
}

std::vector<LocalGroupRole> ClanHandler::GetGroupRoles() {
  const auto clan = GetLocalClan();
  return clan ? GroupDB::GetGroupRoleList(clan->GroupID) : std::vector<LocalGroupRole>();
}

}  // namespace racer::social
