#pragma once

#include "modes/arena/arena_data.h"
#include "net/config/boot_bundles.h"

namespace racer::modes {

// The arena's tables. Returned rows live as long as their table. Functions return null if no row
// matches.
struct ArenaUtil {
  using Athletes = std::vector<std::shared_ptr<roster::AthleteInfo>>;

  static const net::ArenaCfgBundle& CfgBundle();
  // If ranges overlap, the later row applies.
  static const net::ArenaStageCfg* GetStageByScore(std::int32_t score);
  static const net::RangeRewardCfg* GetRewardByScore(std::int32_t score);
  // Returns the season rewards for that score, or nothing if the table has none.
  static std::vector<core::RewardData> GetSeasonReward(std::int32_t score);
  // Treats unknown stages as the first or the last stage.
  static const net::ArenaStageCfg* GetStageByStage(std::int32_t stage);
  // The grade of an average power, with its icons.
  static const net::PowerLvRangeCfg* GetAvgPowerAssetPath(std::int32_t avgPower);

  // Powers are in hundredths of the displayed value. In the average, empty positions count as 0.
  static std::int32_t GetTotalPower(const Athletes& athletes);
  static std::int32_t CalAvgPower(std::int32_t totalPower);
  static std::int32_t CalAvgPower(const Athletes& athletes) {
    return CalAvgPower(GetTotalPower(athletes));
  }
  static std::int32_t CalAvgPower(const ArenaMatchOpponent& opponent) {
    return CalAvgPower(opponent.AthleteLayout);
  }
};

}  // namespace racer::modes
