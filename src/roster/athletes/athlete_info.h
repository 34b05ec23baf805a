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

// Keys of the maps of stats.
enum class AthleteAttrType { Speed = 1, Power = 2, Stamina = 3, Intelligence = 4 };

// Species and progress. Power and stats are hundredths of what players see.
struct AthleteBasicInfo {
  std::int32_t Star = 0;     // from 1 on
  std::int32_t ModelId = 0;  // the species, which is an item too; 0: none
  std::int32_t CombatPower = 0;
  std::int32_t PowerLv = 0;
  std::int64_t RegisterTime = 0;  // Unix seconds
  engine::OrderedMap<std::int32_t, std::int32_t> StatsCurrMap;
  engine::OrderedMap<std::int32_t, std::int32_t> TraitDict;  // levels; the first trait counts
};

struct BadgeInfo {
  std::vector<std::int32_t> Badge;  // of the filled slots
  std::int32_t UnlockBadge = 0;     // open slots, the filled ones included
  std::int32_t MaxBadgeCnt = 0;
};

struct AthleteSkill {
  std::int32_t Id = 0, Lv = 0;
};

// One athlete of a player. The roster and the screens share it; the server's next word on the
// athlete replaces it.
struct AthleteInfo {
  std::int32_t Id = 0;  // grows in the order in which athletes are obtained
  std::string Name;     // given by the player, else empty
  std::int32_t Lv = 0;
  std::vector<AthleteSkill> Skills;  // the first is the athlete's own
  std::int32_t SkinId = 0;           // 0: the plain look
  engine::OrderedSet<std::int32_t> FashionSet;
  AthleteBasicInfo BasicInfo;
  roster::BadgeInfo BadgeInfo;

  // Its own name or that of its species.
  std::string GetDisplayName() const;
  // The fashion by the part that it is worn on.
  engine::OrderedMap<FashionPartType, std::int32_t> GetFashionDict() const;
};

struct AthleteInfoExt {
  static std::shared_ptr<AthleteInfo> ToAthlete(const pb::AthleteInfo& message);
  // To show a reward as an athlete: a species, a skin on its species, or one of the roster.
  static std::shared_ptr<AthleteInfo> ToAthlete(const core::RewardData& reward);
};

}  // namespace racer::roster
