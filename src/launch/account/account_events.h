#pragma once

#include "net/account/account_records.h"

namespace racer::launch {

// The login is complete. The game launches for the signed-in user.
struct EventLoginDone {};
// The running game ends. If only the account changes, EventLoginDone follows at once.
struct EventLogout {};
// An automatic link has found that this account already owns the player's other identity.
struct EventBindLink {
  net::LoginUserInfo LinkUserInfo;
};

}  // namespace racer::launch
