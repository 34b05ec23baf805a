#pragma once

#include "core/items/reward_data.h"
#include "engine/base/ordered_map.h"

namespace racer::athletes {

// A small talent. An athlete can earn several.
struct AthleteBadge {
  std::int32_t Id = 0;
  std::int32_t Rarity = 0;
  std::int32_t StatsType = 0;  // the stat that it improves
};
BOOST_DESCRIBE_STRUCT(AthleteBadge, (), (Id, Rarity, StatsType))

// The price of a reroll when this many badges are kept.
struct AthleteBadgeRefreshCost {
  std::int32_t LockCnt = 0;
  std::vector<core::RewardData> RefreshCost;
};
BOOST_DESCRIBE_STRUCT(AthleteBadgeRefreshCost, (), (LockCnt, RefreshCost))

struct BadgeCfgBundle {
  engine::OrderedMap<std::int32_t, AthleteBadge> BadgeCfg;  // by id
  engine::OrderedMap<std::int32_t, AthleteBadgeRefreshCost> BadgeRefreshCost;
};
BOOST_DESCRIBE_STRUCT(BadgeCfgBundle, (), (BadgeCfg, BadgeRefreshCost))

const BadgeCfgBundle& GetBadges();

}  // namespace racer::athletes
