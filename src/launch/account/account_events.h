#pragma once

#include "net/account/account_records.h"

namespace racer::launch {

// The launch begins for the user who is signed in now.
struct EventLoginDone {};
// The running game ends. When only the account changes, EventLoginDone follows at once.
struct EventLogout {};
// An automatic link found that the player's other identity belongs to this account.
struct EventBindLink {
  net::LoginUserInfo LinkUserInfo;
};

}  // namespace racer::launch
