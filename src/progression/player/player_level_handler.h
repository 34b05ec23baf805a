#pragma once

#include <cstdint>
#include <optional>

#include "net/config/player_records.h"

namespace racer::progression {

// Levels follow from experience alone.
struct PlayerLevelHandler {
  // Nothing when no level has that experience.
  static std::optional<net::PlayerLevelExp> GetLevel(std::int32_t exp);
  // Of the player who is signed in.
  static std::int32_t GetPlayerLevel();
};

}  // namespace racer::progression
