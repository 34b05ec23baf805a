#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "net/config/player_records.h"
#include "social/groups/group_role_util.h"

namespace racer::social {

// What applies to all clans: prices, limits, badges.
struct ClanManager {
  static const net::ClanConfig& GetConfig();
  static bool HasPower(std::uint32_t power, GroupRolePerm type);
  // Who may join, in the player's language; empty for a rule that is not known.
  static std::string GetVerifyText(std::int32_t option);
  // What a clan says of itself.
  static std::string GetSlogan(const LocalGroup& clan);
  // In its own words; the code of one that is not known.
  static std::string GetLanguageName(const std::string& code);
};

// The player's own clan, as it stands in his database at that moment.
struct ClanHandler {
  static std::optional<LocalGroup> GetLocalClan();
  static bool IsInClan() { return GetLocalClan().has_value(); }
  // The id of the member's role; an ordinary member's for who is none.
  static std::int32_t GetMemberRole(const std::string& userId);
  // Nothing for a role that the clan does not define: it has no power and no name.
  static std::optional<LocalGroupRole> GetMemberRoleData(const std::string& userId);
  static std::vector<LocalGroupRole> GetGroupRoles();
};

}  // namespace racer::social
