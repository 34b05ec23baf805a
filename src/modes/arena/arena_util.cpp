/*
 * Looks up arena stages and season rewards by score, and computes the power of a lineup. Score
 * lookups share FindLast and return pointers into the loaded tables, while GetSeasonReward returns
 * a copy.
 */
#include "modes/arena/arena_util.h"

#include <algorithm>

#include "net/config/boot_config_manager.h"
#include "net/config/range.h"
#include "roster/athletes/athlete_utils.h"

namespace racer::modes {
namespace {

template <class Row>
const Row* FindLast(const std::vector<Row>& rows, std::int32_t value) {
  // Searches from the end, so the first hit is the last matching row.
  const auto found = std::find_if(rows.rbegin(), rows.rend(),
                                  [&](const Row& row) { return net::InRange(row, value); });
  return found == rows.rend() ? nullptr : &*found;
}

}  // namespace

// Dereferences the loaded bundle, so the arena config must be there before any lookup that uses
// it.
const net::ArenaCfgBundle& ArenaUtil::CfgBundle() { return *net::BootConfigManager::Arena; }

const net::ArenaStageCfg* ArenaUtil::GetStageByScore(std::int32_t score) {
  return FindLast(CfgBundle().Stage, score);
}

const net::RangeRewardCfg* ArenaUtil::GetRewardByScore(std::int32_t score) {
  return FindLast(CfgBundle().ArenaPeriodReward, score);
}

std::vector<core::RewardData> ArenaUtil::GetSeasonReward(std::int32_t score) {
  const net::RangeRewardCfg* row = GetRewardByScore(score);
  return row ? row->BasicRwd : std::vector<core::RewardData>();
}

const net::ArenaStageCfg* ArenaUtil::GetStageByStage(std::int32_t stage) {
  const auto& rows = CfgBundle().Stage;
  if (rows.empty()) return nullptr;
  // Row 0 holds stage 1, so the table must be in stage order. With 3 rows, stage 0 gives the first
  // and stage 9 the last.
  return &rows[std::clamp(stage - 1, 0, static_cast<int>(rows.size()) - 1)];
}

const net::PowerLvRangeCfg* ArenaUtil::GetAvgPowerAssetPath(std::int32_t avgPower) {
  return roster::AthleteUtils::GetPowerLvRangeCfg(avgPower);
}

std::int32_t ArenaUtil::GetTotalPower(const Athletes& athletes) {
  std::int32_t total = 0;
  // Every entry is dereferenced, so the list may not contain null pointers.
  for (const auto& athlete : athletes) total += athlete->BasicInfo.CombatPower;
  return total;
}

std::int32_t ArenaUtil::CalAvgPower(std::int32_t totalPower) {
  const std::int32_t places = CfgBundle().MaxAnimals;
  // Without a valid number of places the total is returned, which avoids a division by zero.
  if (places <= 0) return totalPower;
  // The cast drops the fraction: 1000 over 3 places gives 333.
  return static_cast<std::int32_t>(static_cast<float>(totalPower) / static_cast<float>(places));
}

}  // namespace racer::modes
