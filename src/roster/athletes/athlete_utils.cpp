/*
 * Answers questions about athletes from the loaded configuration tables and sorts lists of
 * athletes. Most lookups go through the small search helpers at the top, which return a pointer
 * into the table or null, and the public methods turn null into an empty or zero result where they
 * return a value. Costs and refunds share one path: find the row of the level, then scale its
 * items by the coefficient of a star. Nothing is cached here, so the tables must be loaded before
 * the first call.
 */
#include "roster/athletes/athlete_utils.h"

#include "core/kits/collection_kit.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "engine/text/icons.h"
#include "net/config/boot_config_manager.h"
#include "net/config/range.h"
#include "roster/athletes/training_rules.h"
#include "roster/athletes/trait_util.h"
#include "ui/items/res_display_handler.h"

namespace racer::roster {
namespace {

using core::CollectionKit;

const net::AnimalCfgBundle& Tables() { return *net::BootConfigManager::Animal; }

template <class Map>
const typename Map::mapped_type* FindRow(const Map& rows, std::int32_t key) {
  return engine::FindValue(rows, key);
}

// Searches from the front and returns the first match, so the order of the rows decides if several
// satisfy the condition. The pointer refers to an element of the container, which must outlive it.
template <class Rows, class Condition>
const typename Rows::value_type* FindRowIf(const Rows& rows, Condition condition) {
  const auto row = std::ranges::find_if(rows, condition);
  return row == rows.end() ? nullptr : &*row;
}

const net::AthleteLvCfg* FindLevel(std::int32_t lv) {
  return FindRowIf(Tables().AthleteLvCfg, [&](const auto& row) { return row.Lv == lv; });
}

// Training costs more for athletes with more stars.
std::vector<core::RewardData> Scale(std::vector<core::RewardData> items,
                                    const net::AthleteStarCfg* star) {
  // Without a star row there is no coefficient, so the result is empty rather than unscaled.
  if (!star) return {};
  for (core::RewardData& item : items) {
    // The list was passed by value, so the table keeps its base amounts. Each item is rounded down
    // separately: a coefficient of 150 turns 5 items into 7.
    item.ItemCnt = TakePercent(star->ConsumeCoefficient, item.ItemCnt);
  }
  return items;
}

// Returns the first icon of the list if there is none with this number.
std::string GetNumberedIcon(std::string_view list, std::int32_t number) {
  std::string name = fmt::format("{}/{}", list, number);
  return engine::FindIconLook(name) ? name : fmt::format("{}/1", list);
}

}  // namespace

bool AthleteUtils::ReachMaxLevel(const AthleteInfo& athlete) {
  return athlete.Lv >= Tables().MaxLevel;
}

bool AthleteUtils::ReachMaxStar(const AthleteInfo& athlete) {
  return athlete.BasicInfo.Star >= Tables().MaxStar;
}

const net::AthleteStarCfg* AthleteUtils::GetStarCfg(std::int32_t star) {
  const auto& rows = Tables().AthleteStarCfg;
  if (rows.empty()) return nullptr;
  // The row is chosen by position, so the table must list the stars in order from 1 without gaps.
  // Star 0 gives the first row, and a star beyond the end gives the last. The check for an empty
  // table comes first because std::clamp needs an upper bound that is not below the lower one.
  return &rows[std::clamp<std::int32_t>(star, 1, rows.size()) - 1];
}

std::int32_t AthleteUtils::GetStarCostPoints(std::int32_t modelId, std::int32_t star) {
  const auto* costs = FindRow(Tables().AthleteStarCostCfg, modelId);
  // The costs of a species start with star 1, so the step from star 3 to star 4 is at index 2. A
  // species without costs gives 0.
  return costs ? CollectionKit::GetElementSafe(*costs, star - 1).CostPoints : 0;
}

std::int32_t AthleteUtils::GetStarPointsAvailable(std::int32_t star, bool sameModel) {
  const net::AthleteStarCfg* row = GetStarCfg(star);
  if (!row) return 0;
  return sameModel ? row->PointsAvailable : row->StarDiffModelPoints;
}

std::vector<core::RewardData> AthleteUtils::GetUpgradeLvCost(std::int32_t star, std::int32_t lv) {
  const net::AthleteLvCfg* level = FindLevel(lv);
  return level ? Scale(level->Cost, GetStarCfg(star)) : std::vector<core::RewardData>();
}

std::vector<core::RewardData> AthleteUtils::GetCompensation(const AthleteInfo& athlete) {
  const auto* species = FindRow(Tables().AnimalBasic, athlete.BasicInfo.ModelId);
  const net::AthleteLvCfg* level = FindLevel(athlete.Lv);
  if (!level) return {};
  // The refund is scaled by the star with which the species starts, not by the athlete's current
  // star, so stars gained later do not raise it. An unknown species counts as starting at star 1.
  return Scale(level->Compensation, GetStarCfg(species ? species->InitStar : 1));
}

const net::SkillInfoCfg* AthleteUtils::GetSkillCfg(std::int32_t skillId) {
  return FindRow(Tables().SkillViewCfg, skillId);
}

const net::SkillLvInfo* AthleteUtils::GetSkillLvInfo(std::int32_t skillId, std::int32_t lv) {
  const net::SkillInfoCfg* skill = GetSkillCfg(skillId);
  if (!skill) return nullptr;
  return FindRowIf(skill->SkillLvList, [&](const auto& level) { return level.SkillLv == lv; });
}

std::set<net::PathSegmentType> AthleteUtils::GetAthPreSegmentList(std::int32_t modelId) {
  std::set<net::PathSegmentType> segments;
  const auto* species = FindRow(Tables().AnimalBasic, modelId);
  if (!species) return segments;
  for (const std::int32_t track : species->PrefTracks) {
    // Only the last digit of a track number tells the segment type. Tracks 21 and 31 would both
    // give type 1, which the set keeps once.
    segments.insert(static_cast<net::PathSegmentType>(track % 10));
  }
  return segments;
}

const net::StatsRangeCfg* AthleteUtils::GetStatsRangeCfg(std::int32_t value) {
  return FindRowIf(Tables().StatsRangeCfg,
                   [&](const auto& row) { return net::InRange(row, value); });
}

const net::PowerLvRangeCfg* AthleteUtils::GetPowerLvRangeCfg(std::int32_t combatPower) {
  return FindRowIf(Tables().PowerLvRangeCfg,
                   [&](const auto& row) { return net::InRange(row, combatPower); });
}

std::string AthleteUtils::GetPowerLvIcon(std::int32_t powerLv) {
  // The level is a position in the table, counted from 0, and not a combat power. SetStats in the
  // sample roster derives it in the same way.
  return CollectionKit::GetElementSafe(Tables().PowerLvRangeCfg, powerLv).Icon;
}

std::string AthleteUtils::GetSkillIcon(const net::SkillInfoCfg& skill) {
  return GetNumberedIcon("skill", skill.Icon);
}

std::string AthleteUtils::GetBadgeIcon(std::int32_t rank) { return GetNumberedIcon("badge", rank); }

std::int32_t AthleteUtils::GetStarOfBadgePlace(std::int32_t count) {
  const auto* star = FindRowIf(Tables().AthleteStarCfg,
                               [&](const auto& row) { return row.BadgeUnlockCnt == count; });
  // The count must match exactly. If several stars unlock the same number of slots, the first row
  // wins, which is the star where that number is reached if the rows ascend.
  return star ? star->Star : 0;
}

std::string AthleteUtils::GetSkillIcon(std::int32_t modelId) {
  const auto* species = FindRow(Tables().AnimalBasic, modelId);
  const auto* skill = species ? GetSkillCfg(species->NaturalSkill) : nullptr;
  return skill ? GetSkillIcon(*skill) : std::string();
}

std::string_view AthleteUtils::GetStars(std::int32_t count) {
  constexpr std::string_view Star = "⭐", Ten = "⭐⭐⭐⭐⭐⭐⭐⭐⭐⭐";
  // The length is in bytes, and a star takes several of them in UTF-8, so the cut must fall on a
  // multiple of Star.size(). A count of 3 gives 9 bytes. Counts below 0 give an empty view, and
  // those above 10 give ten stars. The view points into a string literal and therefore stays valid
  // after the call.
  return Ten.substr(0, Star.size() * std::clamp(count, 0, 10));
}

std::string AthleteUtils::GetName(AthleteAttrType type) {
  switch (type) {
    case AthleteAttrType::Speed:
      return engine::Localise("label_highest_speed");
    case AthleteAttrType::Power:
      return engine::Localise("label_acceleration");
    case AthleteAttrType::Stamina:
      return engine::Localise("label_hp");
    // Intelligence has no label and ends up here, as in GetDesc, so callers must be able to handle
    // an empty text.
    default:
      return {};
  }
}

std::string AthleteUtils::GetDesc(AthleteAttrType type) {
  switch (type) {
    case AthleteAttrType::Speed:
      return engine::Localise("label_loadingtip_9");
    case AthleteAttrType::Power:
      return engine::Localise("label_loadingtip_10");
    case AthleteAttrType::Stamina:
      return engine::Localise("label_loadingtip_11");
    default:
      return {};
  }
}

// Takes the list by value and returns it sorted, so the caller's order is untouched. The pointers
// must not be null. Keys are compared element by element, and negated numbers put the highest
// first: powers 500 and 300 become -500 and -300.
AthleteUtils::List AthleteUtils::GetSortedAth(List athletes, AthleteSortType sortType) {
  using Key = std::array<std::int32_t, 4>;  // smaller keys come first
  const auto getKey = [&](const AthleteInfo& athlete) -> Key {
    const AthleteBasicInfo& basic = athlete.BasicInfo;
    const auto rarityOf = [](std::int32_t itemId) {
      return static_cast<std::int32_t>(ui::ResDisplayHandler::GetRarity(itemId));
    };
    switch (sortType) {
      case AthleteSortType::CombatPower:
        return {-basic.CombatPower, -rarityOf(basic.ModelId), athlete.Id};
      case AthleteSortType::Rarity:
        // The species comes before the power, so athletes of one species stay together within a
        // rarity.
        return {-rarityOf(basic.ModelId), basic.ModelId, -basic.CombatPower, athlete.Id};
      case AthleteSortType::GetTime:
        // IDs grow in the order in which athletes are obtained, so the newest comes first.
        return {-athlete.Id};
      case AthleteSortType::TraitRarity:
        return {-rarityOf(TraitUtil::GetTrait(athlete).first), -basic.CombatPower, athlete.Id};
    }
    return {};
  };
  // For a value outside the enum all keys are equal, and the stable sort then leaves the list as
  // it was.
  std::ranges::stable_sort(athletes,
                           [&](const auto& a, const auto& b) { return getKey(*a) < getKey(*b); });
  return athletes;
}

std::string AthleteUtils::GetSortName(AthleteSortType sortType) {
  // The position must match the value in AthleteSortType. Rarity, the rarity of the species, is
  // shown as label_by_type, while label_by_rarity belongs to TraitRarity.
  constexpr std::array names{"label_by_power", "label_by_type", "label_by_time", "label_by_rarity"};
  const auto index = static_cast<std::size_t>(sortType);
  return index < names.size() ? engine::Localise(names[index]) : std::string();
}

}  // namespace racer::roster
