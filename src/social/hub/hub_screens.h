#pragma once

#include <string>

#include "core/dialog/open.h"

namespace racer::social {

class PlayerInfoDialog;         // a player's card
class FriendRecDialog;          // finds new friends
class FriendApplicationDialog;  // friend requests

struct PlayerInfoContext : core::DialogContext {
  std::string UserID;
};

}  // namespace racer::social
