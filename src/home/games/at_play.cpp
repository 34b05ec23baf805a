/*
 * Tells whether a dialog from a fixed list is open, by asking core::IsOpen for one type after the
 * other.
 */
#include "home/games/at_play.h"

#include "athletes/boutique/boutique_screens.h"
#include "athletes/capture/capture_screens.h"
#include "athletes/training/training_screens.h"
#include "core/dialog/open.h"
#include "home/beat_run/beat_run_screens.h"
#include "home/games/games_screens.h"

namespace racer::home {
namespace {

template <class... Dialogs>
bool IsAnyOpen() {
  // The fold stops at the first open dialog and gives false when none is.
  return (core::IsOpen<Dialogs>() || ...);
}

}  // namespace

bool IsAtPlay() {
  // A new game needs its dialog in this list, or it does not count as play.
  return IsAnyOpen<GameBoxingDialog, GameBasketballDialog, GameTreadmillDialog, GamePickBoardDialog,
                   GameWeightLiftDialog, HubGameCompleteDialog, BeatRunDialog, GameOverDialog,
                   athletes::CaptureGachaDialog, athletes::CaptureRandomDialog,
                   athletes::CaptureDialog, athletes::BoutiqueDialog,
                   athletes::AthleteUpgradeDialog>();
}

}  // namespace racer::home
