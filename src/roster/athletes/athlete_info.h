#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "engine/base/ordered_map.h"
#include "net/ws/pb.h"
#include "roster/model/fashion_part_type.h"

namespace racer::roster {

// Keys of StatsCurrMap.
enum class AthleteAttrType { Speed = 1, Power = 2, Stamina = 3, Intelligence = 4 };

// Species and progress. Power and stats are 100 times the displayed values.
struct AthleteBasicInfo {
  std::int32_t Star = 0;     // starts at 1
  std::int32_t ModelId = 0;  // species, also an item ID; 0: none
  std::int32_t CombatPower = 0;
  std::int32_t PowerLv = 0;
  std::int64_t RegisterTime = 0;  // Unix seconds
  engine::OrderedMap<std::int32_t, std::int32_t> StatsCurrMap;
  // Levels by trait ID. TraitUtil uses only the first trait.
  engine::OrderedMap<std::int32_t, std::int32_t> TraitDict;
};

struct BadgeInfo {
  std::vector<std::int32_t> Badge;  // the badges' IDs, without empty slots
  std::int32_t UnlockBadge = 0;     // number of unlocked slots, including filled slots
  std::int32_t MaxBadgeCnt = 0;
};

struct AthleteSkill {
  std::int32_t Id = 0, Lv = 0;
};

// An athlete of a player. Shared by the roster and the screens. A push replaces the whole object.
struct AthleteInfo {
  std::int32_t Id = 0;  // increases in the order in which athletes are obtained
  std::string Name;     // given by the player, or empty
  std::int32_t Lv = 0;
  std::vector<AthleteSkill> Skills;  // the first is the natural skill
  std::int32_t SkinId = 0;           // 0: the default skin
  engine::OrderedSet<std::int32_t> FashionSet;
  AthleteBasicInfo BasicInfo;
  roster::BadgeInfo BadgeInfo;

  // The athlete's name, or that of its species if it has none.
  std::string GetDisplayName() const;
  // The fashion items by the part on which they are worn.
  engine::OrderedMap<FashionPartType, std::int32_t> GetFashionDict() const;
};

struct AthleteInfoExt {
  static std::shared_ptr<AthleteInfo> ToAthlete(const pb::AthleteInfo& message);
  // Converts a reward to an athlete for display: a species, a skin on its species, or one of the
  // player's athletes.
  static std::shared_ptr<AthleteInfo> ToAthlete(const core::RewardData& reward);
};

}  // namespace racer::roster
