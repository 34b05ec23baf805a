#pragma once

#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "core/services/season_config.h"

namespace racer::progression {

// A tier of the pass.
struct TierRewards {
  std::int32_t Id = 0, Level = 0;  // both in list order; Level from 0, Id from 1
  std::int32_t UnlockAllExp = 0;   // season points at which the tier is reached
  std::int32_t Exp = 0;            // points needed for this tier alone
  std::vector<core::RewardData> FreeRewards, PayRewards;
};
BOOST_DESCRIBE_STRUCT(TierRewards, (), (Id, Level, UnlockAllExp, Exp, FreeRewards, PayRewards))

// A reward that the player earns repeatedly after the last tier, for every further `Exp` points.
struct BattlePassExtraReward {
  std::vector<core::RewardData> Rewards;
  std::int32_t Exp = 0, MaxCnt = 0;
};
BOOST_DESCRIBE_STRUCT(BattlePassExtraReward, (), (Rewards, Exp, MaxCnt))

struct BattlePassConfig : core::SeasonConfig {
  std::int32_t GoodId = 0;  // the paid pass in the shop
  std::vector<TierRewards> BpLvCfg;
  BattlePassExtraReward ExtraRwd;
  std::vector<core::RewardData> MainDisplay, SubDisplay;  // shown in the offer of the pass
  std::vector<std::int32_t> JumpRwdCfg;                   // IDs of tiers with top rewards
  std::string TitleKey, DecKey;
};
BOOST_DESCRIBE_STRUCT(BattlePassConfig, (core::SeasonConfig),
                      (GoodId, BpLvCfg, ExtraRwd, MainDisplay, SubDisplay, JumpRwdCfg, TitleKey,
                       DecKey))

struct BattlePassConfigBundle {
  std::vector<BattlePassConfig> BattlePassCfg;
};
BOOST_DESCRIBE_STRUCT(BattlePassConfigBundle, (), (BattlePassCfg))

}  // namespace racer::progression
