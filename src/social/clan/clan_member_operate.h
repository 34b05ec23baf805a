#pragma once

#include "net/db/local_user.h"

namespace racer::social {

// Actions on clan members, each confirmed by the player first.
struct ClanMemberOperate {
  static void ShowTransferDialog(const std::string& groupId, const net::LocalUser& user);
  static void ShowKickOutDialog(const std::string& groupId, const net::LocalUser& user);
};

}  // namespace racer::social
