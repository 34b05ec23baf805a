#pragma once

#include <cstdint>
#include <optional>

#include "net/config/player_records.h"

namespace racer::progression {

// Calculates levels from experience.
struct PlayerLevelHandler {
  // Returns nullopt if no level covers this amount.
  static std::optional<net::PlayerLevelExp> GetLevel(std::int32_t exp);
  // The level of the signed-in player.
  static std::int32_t GetPlayerLevel();
};

}  // namespace racer::progression
