#include "home/games/relaunch_delay.h"

#include "athletes/boutique/boutique_screens.h"
#include "athletes/capture/capture_screens.h"
#include "athletes/training/training_screens.h"
#include "athletes/widgets/capture_btn.h"
#include "core/dialog/dialog.h"
#include "home/beat_run/beat_run_screens.h"
#include "home/games/games_screens.h"

namespace racer::home {
namespace {

template <class... Dialogs>
bool IsAnyOpen() {
  return (core::IsOpen<Dialogs>() || ...);
}

// Whether the page is open and a draw is in progress. The page then has no draw buttons until the
// player has seen all results.
template <class Page>
bool IsDrawing() {
  const core::Dialog<>* const page = core::FindOpenNamed(engine::ClassName<Page>());
  return page && !page->GetComponentInChildren<athletes::CaptureBtns>();
}

bool IsRaisingStars() {
  const auto* const page = core::FindOpenNamed(engine::ClassName<athletes::AthleteUpgradeDialog>());
  return (page && !page->Closable()) || core::IsOpen<athletes::AthleteUpgradeResDialog>();
}

}  // namespace

bool MustDelayRelaunch() {
  return IsAnyOpen<GameBoxingDialog, GameBasketballDialog, GameTreadmillDialog, GamePickBoardDialog,
                   GameWeightLiftDialog, HubGameCompleteDialog, BeatRunDialog, GameOverDialog>() ||
         IsDrawing<athletes::CaptureGachaDialog>() || IsDrawing<athletes::CaptureRandomDialog>() ||
         IsDrawing<athletes::BoutiqueDialog>() || IsRaisingStars();
}

}  // namespace racer::home
