#pragma once

#include "net/config/player_records.h"

namespace racer::progression {

// Published when the player has just unlocked a part of the game or a piece of furniture. For
// furniture, ModuleType is its item ID.
struct EventUnlockModule {
  net::ModuleType ModuleType = net::ModuleType::None;
};

}  // namespace racer::progression
