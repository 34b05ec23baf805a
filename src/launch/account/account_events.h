#pragma once

#include "net/account/account_records.h"

namespace racer::launch {

// The login is complete. The game launches for the signed-in user.
struct EventLoginDone {};
// The running game ends. If only the account changes, EventLoginDone follows at once.
struct EventLogout {};
// The player's Google identity was not linked automatically, because the account in LinkUserInfo
// already owns it.
struct EventBindLink {
  net::LoginUserInfo LinkUserInfo;
};

}  // namespace racer::launch
