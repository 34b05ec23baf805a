#pragma once

#include <vector>

#include "core/items/reward_data.h"
#include "net/config/player_records.h"

namespace racer::progression {

// From one stage to a higher one. Trophies stand for the points of the arena, too.
struct StagePromoVm {
  std::int32_t BeforePromTrophy = 0, AfterPromTrophy = 0;
  net::StageCfg BeforePromCfg, AfterPromCfg;
  std::vector<core::RewardData> UnlockResList;  // new in that stage

  // How much of the way through a stage that amount is; an open stage has no end.
  static float GetProgress(std::int32_t amount, const net::StageCfg& stage);
};

}  // namespace racer::progression
