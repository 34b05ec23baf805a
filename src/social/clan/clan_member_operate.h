#pragma once

#include "net/db/local_user.h"

namespace racer::social {

// What happens to a member only after a question.
struct ClanMemberOperate {
  static void ShowTransferDialog(const std::string& groupId, const net::LocalUser& user);
  static void ShowKickOutDialog(const std::string& groupId, const net::LocalUser& user);
};

}  // namespace racer::social
