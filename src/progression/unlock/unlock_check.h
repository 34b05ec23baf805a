#pragma once

#include "net/config/player_records.h"

namespace racer::progression {

struct UnlockCheck {
  // Whether the player has come far enough for a part of the game.
  static bool ModelUnlock(net::ModuleType moduleType);
};

}  // namespace racer::progression
