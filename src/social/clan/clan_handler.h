#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "net/config/player_records.h"
#include "social/groups/group_role_util.h"

namespace racer::social {

// The rules for all clans, such as prices, limits and badges.
struct ClanManager {
  static const net::ClanConfig& GetConfig();
  static bool HasPower(std::uint32_t power, GroupRolePerm type);
  // Returns the rule for joining in the player's language, or an empty text if it is unknown.
  static std::string GetVerifyText(std::int32_t option);
  // Returns the clan's introduction, or "..." if it has none.
  static std::string GetSlogan(const LocalGroup& clan);
  // Returns the language's own name, or its code if the language is unknown.
  static std::string GetLanguageName(const std::string& code);
};

// The player's own clan, read from the database on each call.
struct ClanHandler {
  static std::optional<LocalGroup> GetLocalClan();
  static bool IsInClan() { return GetLocalClan().has_value(); }
  // Returns the ID of the member's role. For other users, returns the role of an ordinary member.
  static std::int32_t GetMemberRole(const std::string& userId);
  // Returns nullopt if the clan does not define the role, which then has no permissions and no
  // name.
  static std::optional<LocalGroupRole> GetMemberRoleData(const std::string& userId);
  static std::vector<LocalGroupRole> GetGroupRoles();
};

}  // namespace racer::social
