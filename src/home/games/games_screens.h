#pragma once

#include <cstdint>
#include <vector>

#include "core/dialog/open.h"
#include "core/items/reward_data.h"

namespace racer::home {

// The games that the home's furniture starts. Open them with the athlete who plays:
//
//   core::Open<GameBoxingDialog>(GameAthlete{{}, athleteId});
class GameBoxingDialog;
class GameBasketballDialog;
class GameTreadmillDialog;
class GamePickBoardDialog;
class GameWeightLiftDialog;
struct GameAthlete : core::DialogContext {
  std::int32_t AthId = 0;
};

// The summary after a game.
class HubGameCompleteDialog;
struct HubGameCompleteDialogCtx : core::DialogContext {
  bool NewBest = false;
  std::int32_t Score = 0, MaxScore = 0;
  std::int32_t AthId = 0;
  std::vector<core::RewardData> RewardDates;
};

}  // namespace racer::home
