#pragma once

#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "core/settings/pref_keys.h"
#include "net/config/athlete_records.h"
#include "roster/athletes/athlete_info.h"

namespace racer::roster {

enum class AthleteSortType { CombatPower = 0, Rarity = 1, GetTime = 2, TraitRarity = 3 };

// What the tables say about athletes: limits, prices, grades, icons and words. Rows live as long as
// their table; null says that there is none.
struct AthleteUtils {
  using List = std::vector<std::shared_ptr<AthleteInfo>>;

  static bool ReachMaxLevel(const AthleteInfo& athlete);
  static bool ReachMaxStar(const AthleteInfo& athlete);
  // Stars beyond the table count as its nearest row.
  static const net::AthleteStarCfg* GetStarCfg(std::int32_t star);
  // The points that lift an athlete of the model from this star to the next.
  static std::int32_t GetStarCostPoints(std::int32_t modelId, std::int32_t star);
  // The points that an athlete of this star brings when it is used up for another's.
  static std::int32_t GetStarPointsAvailable(std::int32_t star, bool sameModel);
  // What it costs an athlete of this star to reach the level; nothing beyond the last level.
  static std::vector<core::RewardData> GetUpgradeLvCost(std::int32_t star, std::int32_t lv);

  // What comes back for the levels of an athlete that is used up.
  static std::vector<core::RewardData> GetCompensation(const AthleteInfo& athlete);

  static const net::SkillInfoCfg* GetSkillCfg(std::int32_t skillId);
  static const net::SkillLvInfo* GetSkillLvInfo(std::int32_t skillId, std::int32_t lv);
  // The kinds of track on which a species uses its skill.
  static std::set<net::PathSegmentType> GetAthPreSegmentList(std::int32_t modelId);

  // The grade of a stat and of a power, both in hundredths.
  static const net::StatsRangeCfg* GetStatsRangeCfg(std::int32_t value);
  static const net::PowerLvRangeCfg* GetPowerLvRangeCfg(std::int32_t combatPower);

  // Names of icons.
  static std::string GetPowerLvIcon(std::int32_t powerLv);
  static std::string GetSkillIcon(const net::SkillInfoCfg& skill);
  static std::string GetSkillIcon(std::int32_t modelId);  // empty for an unknown species

  static std::string GetBadgeIcon(std::int32_t rank);

  // The star that opens an athlete's place for so many badges; 0 when none does.
  static std::int32_t GetStarOfBadgePlace(std::int32_t count);

  // So many stars, as a text.
  static std::string_view GetStars(std::int32_t count);
  // The item that pictures the athlete: its skin or its species.
  static std::int32_t GetPictureItem(const AthleteInfo& athlete);

  static std::string GetName(AthleteAttrType type);
  static std::string GetDesc(AthleteAttrType type);

  // The player's order, in the preferences; the same for all lists.
  static constexpr core::DeviceKey SortKey{"athlete_list_sort"};
  static constexpr int SortTypes = 4;
  static std::string GetSortName(AthleteSortType sortType);
  // Equal ones keep their order.
  static List GetSortedAth(List athletes, AthleteSortType sortType);
};

}  // namespace racer::roster
