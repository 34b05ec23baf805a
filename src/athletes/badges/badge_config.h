#pragma once

#include <cstdint>

#include "engine/base/ordered_map.h"

namespace racer::athletes {

// A small talent that an athlete can earn several of.
struct AthleteBadge {
  std::int32_t Id = 0;
  std::int32_t Rarity = 0;
  std::int32_t StatsType = 0;  // the strength that it helps
};

// All badges, by id.
const engine::OrderedMap<std::int32_t, AthleteBadge>& GetBadgeCfg();

}  // namespace racer::athletes
