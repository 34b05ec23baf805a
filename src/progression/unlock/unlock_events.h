#pragma once

#include "net/config/player_records.h"

namespace racer::progression {

// The player has just reached a part of the game, or a piece of furniture by its item id.
struct EventUnlockModule {
  net::ModuleType ModuleType = net::ModuleType::None;
};

}  // namespace racer::progression
