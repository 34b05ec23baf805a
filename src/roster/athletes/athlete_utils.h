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

// Looks up limits, prices, grades, icons and texts of athletes in the tables. Returned rows are
// valid as long as their table, and null if there is none.
struct AthleteUtils {
  using List = std::vector<std::shared_ptr<AthleteInfo>>;

  static bool ReachMaxLevel(const AthleteInfo& athlete);
  static bool ReachMaxStar(const AthleteInfo& athlete);
  // Clamps the star to the table's range.
  static const net::AthleteStarCfg* GetStarCfg(std::int32_t star);
  // The points needed to raise an athlete of the model from this star to the next.
  static std::int32_t GetStarCostPoints(std::int32_t modelId, std::int32_t star);
  // The points that an athlete of this star contributes when it is used up for another's star.
  static std::int32_t GetStarPointsAvailable(std::int32_t star, bool sameModel);
  // The cost of this level for an athlete of this star. Empty beyond the last level.
  static std::vector<core::RewardData> GetUpgradeLvCost(std::int32_t star, std::int32_t lv);

  // The refund for the levels of an athlete that is used up.
  static std::vector<core::RewardData> GetCompensation(const AthleteInfo& athlete);

  static const net::SkillInfoCfg* GetSkillCfg(std::int32_t skillId);
  static const net::SkillLvInfo* GetSkillLvInfo(std::int32_t skillId, std::int32_t lv);
  // The types of track segment on which a species uses its skill.
  static std::set<net::PathSegmentType> GetAthPreSegmentList(std::int32_t modelId);

  // Return the grade of a stat or a combat power, which is given as 100 times the displayed value.
  static const net::StatsRangeCfg* GetStatsRangeCfg(std::int32_t value);
  static const net::PowerLvRangeCfg* GetPowerLvRangeCfg(std::int32_t combatPower);

  // Icon names.
  static std::string GetPowerLvIcon(std::int32_t powerLv);
  static std::string GetSkillIcon(const net::SkillInfoCfg& skill);
  static std::string GetSkillIcon(std::int32_t modelId);  // empty for an unknown species

  static std::string GetBadgeIcon(std::int32_t rank);

  // The star that unlocks this number of badge slots, or 0 if none does.
  static std::int32_t GetStarOfBadgePlace(std::int32_t count);

  // A string of this many star characters.
  static std::string_view GetStars(std::int32_t count);

  static std::string GetName(AthleteAttrType type);
  static std::string GetDesc(AthleteAttrType type);

  // The player's sort order, shared by all lists.
  static constexpr core::DeviceKey SortKey{"athlete_list_sort"};
  static constexpr int SortTypes = 4;
  static std::string GetSortName(AthleteSortType sortType);
  static List GetSortedAth(List athletes, AthleteSortType sortType);
};

}  // namespace racer::roster
