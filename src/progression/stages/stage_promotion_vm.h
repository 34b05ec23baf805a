#pragma once

#include <vector>

#include "core/items/reward_data.h"
#include "net/config/player_records.h"

namespace racer::progression {

// A promotion to a higher stage. For the arena, holds arena points instead of trophies.
struct StagePromoVm {
  std::int32_t BeforePromTrophy = 0, AfterPromTrophy = 0;
  net::StageCfg BeforePromCfg, AfterPromCfg;
  std::vector<core::RewardData> UnlockResList;  // unlocked by the new stage

  // Returns how much of a stage is completed, from 0 to 1. Always 1 for an open-ended stage.
  static float GetProgress(std::int32_t amount, const net::StageCfg& stage);
};

}  // namespace racer::progression
