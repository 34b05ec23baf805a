#pragma once

#include "net/account/account_records.h"

namespace racer::launch {

// Published when the login is complete. The game then launches for the signed-in user.
struct EventLoginDone {};
// Published when the running game ends. If only the account changes, EventLoginDone follows at
// once.
struct EventLogout {};
// Published when the player's Google identity was not linked automatically, because the account in
// LinkUserInfo already owns it.
struct EventBindLink {
  net::LoginUserInfo LinkUserInfo;
};

}  // namespace racer::launch
