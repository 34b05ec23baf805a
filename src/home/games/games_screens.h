#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "core/dialog/open.h"
#include "core/items/reward_data.h"

namespace racer::home {

// The games that the home's furniture starts. Each opens with the athlete who plays and the lobby's
// HideUI:
//
//   core::Open<GameBoxingDialog>(GameAthlete{{}, athleteId, hideUI});
class GameBoxingDialog;
class GameBasketballDialog;
class GameTreadmillDialog;
class GamePickBoardDialog;
class GameWeightLiftDialog;
struct GameAthlete : core::DialogContext {
  std::int32_t AthId = 0;
  std::function<void(bool hide)> ParentClose;
};

// What a game has brought.
class HubGameCompleteDialog;
struct HubGameCompleteDialogCtx : core::DialogContext {
  bool NewBest = false;
  std::int32_t Score = 0, MaxScore = 0;
  std::int32_t AthId = 0;
  std::vector<core::RewardData> RewardDates;
  std::function<void()> Continue;  // shows the lobby again
};

}  // namespace racer::home
