#pragma once

#include "modes/arena/arena_data.h"
#include "net/config/boot_bundles.h"

namespace racer::modes {

// What the tables say about the arena. Rows live as long as their table; null says that there is
// none.
struct ArenaUtil {
  using Athletes = std::vector<std::shared_ptr<roster::AthleteInfo>>;

  static const net::ArenaCfgBundle& CfgBundle();
  // Where ranges overlap the later row counts.
  static const net::ArenaStageCfg* GetStageByScore(std::int32_t score);
  static const net::RangeRewardCfg* GetRewardByScore(std::int32_t score);
  // What a season brings at that score; nothing beyond the table.
  static std::vector<core::RewardData> GetSeasonReward(std::int32_t score);
  // Unknown stages count as the first or the last one.
  static const net::ArenaStageCfg* GetStageByStage(std::int32_t stage);
  // How strong a line-up is on average, with its pictures.
  static const net::PowerLvRangeCfg* GetAvgPowerAssetPath(std::int32_t avgPower);

  // All in hundredths of what players see. Empty places count: each is one more to divide by.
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
