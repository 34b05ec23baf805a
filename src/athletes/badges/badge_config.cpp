#include "athletes/badges/badge_config.h"

#include "engine/data/assets.h"
#include "engine/data/json.h"

namespace racer::athletes {

namespace {

struct BadgeTables {
  engine::OrderedMap<std::int32_t, AthleteBadge> BadgeCfg;
};
BOOST_DESCRIBE_STRUCT(BadgeTables, (), (BadgeCfg))

}  // namespace

BOOST_DESCRIBE_STRUCT(AthleteBadge, (), (Id, Rarity, StatsType))

const engine::OrderedMap<std::int32_t, AthleteBadge>& GetBadgeCfg() {
  static const BadgeTables tables = [] {
    BadgeTables read;
    if (const auto* file = engine::FindAsset<engine::TextAsset>("server/badges.json")) {
      engine::ReadJson(file->GetText(), read, "badges");
    }
    return read;
  }();
  return tables.BadgeCfg;
}

}  // namespace racer::athletes
