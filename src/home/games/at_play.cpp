#include "home/games/at_play.h"

#include "core/dialog/open.h"
#include "home/beat_run/beat_run_screens.h"
#include "home/games/games_screens.h"

namespace racer::home {
namespace {

template <class... Dialogs>
bool IsAnyOpen() {
  return (core::IsOpen<Dialogs>() || ...);
}

}  // namespace

bool IsAtPlay() {
  return IsAnyOpen<GameBoxingDialog, GameBasketballDialog, GameTreadmillDialog, GamePickBoardDialog,
                   GameWeightLiftDialog, HubGameCompleteDialog, BeatRunDialog, GameOverDialog>();
}

}  // namespace racer::home
