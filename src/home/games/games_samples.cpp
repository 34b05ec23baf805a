/*
 * Opens the home's games and their summary as samples, some with scripted hits. OpenGame picks an
 * athlete from the hub's data, and PlayGame also starts the game and sends ratings straight to its
 * panel, without taps or markers. The hub must have at least one athlete.
 */
#include "core/dialog/dialog.h"
#include "core/dialog/samples.h"
#include "core/services/context.h"
#include "core/settings/timer.h"
#include "home/games/games_screens.h"
#include "home/games/hub_game_base_panel.h"
#include "home/hub/hub_manager.h"

namespace racer::home {
namespace {

// Returns one of the athletes who live in the home.
std::int32_t GetAthlete(std::size_t number) {
  const auto& home = core::Context::Services<HubManager>().HubData->AthleteLayout;
  // Also keeps the modulo below from dividing by zero.
  if (home.empty()) throw std::runtime_error("the home has no athletes");
  // Numbers beyond the end wrap around: with three athletes, 4 gives the second one.
  return *std::next(home.begin(), static_cast<long>(number % home.size()));
}

template <class TDialog>
core::Dialog<>& OpenGame(std::size_t athlete) {
  return *core::Open<TDialog>(GameAthlete{{}, GetAthlete(athlete)});
}

template <class TDialog>
void PlayGame(std::size_t athlete, std::initializer_list<bool> hits) {
  // Longer than the slide-in of the treadmill and weightlifting dialogs, which takes 1 s.
  constexpr float Entrance = 1.2f;
  auto& panel = *OpenGame<TDialog>(athlete).template GetComponentInChildren<HubGameBasePanel>();
  // The hits are copied into a vector because the array behind an initializer_list is gone when
  // the callback runs.
  core::Timer::Schedule(
      Entrance,
      [&panel, hits = std::vector(hits)] {
        panel.StartClick();
        for (const bool isPerfect : hits) panel.AddScore(isPerfect);
      },
      panel);
}

}  // namespace

RACER_SAMPLE(GameBoxingDialog) { OpenGame<GameBoxingDialog>(0); }
RACER_SAMPLE(GameBoxingDialog, Play) { PlayGame<GameBoxingDialog>(0, {true, true, true}); }
RACER_SAMPLE(GameBasketballDialog) { OpenGame<GameBasketballDialog>(1); }
RACER_SAMPLE(GameBasketballDialog, Play) { PlayGame<GameBasketballDialog>(1, {true, false}); }
RACER_SAMPLE(GameTreadmillDialog) { OpenGame<GameTreadmillDialog>(2); }
RACER_SAMPLE(GameTreadmillDialog, Play) {
  // Only the panel's score changes, so the marker does not get faster.
  PlayGame<GameTreadmillDialog>(2, {true, true, true, true, true});
}
RACER_SAMPLE(GamePickBoardDialog) { OpenGame<GamePickBoardDialog>(3); }
RACER_SAMPLE(GameWeightLiftDialog) { OpenGame<GameWeightLiftDialog>(4); }
RACER_SAMPLE(GameWeightLiftDialog, Play) { PlayGame<GameWeightLiftDialog>(4, {false}); }
RACER_SAMPLE(HubGameCompleteDialog) {
  HubGameCompleteDialogCtx summary;
  summary.NewBest = true;
  // Equal, as OnQuite makes them for a new best score.
  summary.Score = summary.MaxScore = 340;
  summary.AthId = GetAthlete(0);
  summary.RewardDates = {{101, 12}, {201, 80}};
  core::Open<HubGameCompleteDialog>(std::move(summary));
}

}  // namespace racer::home
