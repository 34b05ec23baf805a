#pragma once

#include <cstdint>
#include <optional>

#include "net/config/player_records.h"

namespace racer::economy {

class PlayerLevelHandler {
 public:
  // Nothing when no level has that experience.
  static std::optional<net::PlayerLevelExp> GetLevel(std::int32_t exp);
};

}  // namespace racer::economy
