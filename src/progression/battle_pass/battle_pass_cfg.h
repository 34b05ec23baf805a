#pragma once

#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "core/services/season_config.h"

namespace racer::progression {

// One step of the pass.
struct TierRewards {
  std::int32_t Id = 0, Level = 0;  // Level counts from 0 in the order of the list, Id from 1
  std::int32_t UnlockAllExp = 0;   // points of the season at which it is done
  std::int32_t Exp = 0;            // those of them that belong to this step
  std::vector<core::RewardData> FreeRewards, PayRewards;
};
BOOST_DESCRIBE_STRUCT(TierRewards, (), (Id, Level, UnlockAllExp, Exp, FreeRewards, PayRewards))

// Beyond the last step, again and again.
struct BattlePassExtraReward {
  std::vector<core::RewardData> Rewards;
  std::int32_t Exp = 0, MaxCnt = 0;
};
BOOST_DESCRIBE_STRUCT(BattlePassExtraReward, (), (Rewards, Exp, MaxCnt))

struct BattlePassConfig : core::SeasonConfig {
  std::int32_t GoodId = 0;  // the paid pass in the shop
  std::vector<TierRewards> BpLvCfg;
  BattlePassExtraReward ExtraRwd;
  std::vector<core::RewardData> MainDisplay, SubDisplay;  // in its offer
  std::vector<std::int32_t> JumpRwdCfg;                   // ids of steps with great rewards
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
