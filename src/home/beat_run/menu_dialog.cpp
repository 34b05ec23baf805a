/*
 * Runs the song menu: it creates the song cells, shows the total score, keeps a playable song
 * selected and starts the run. The selection lives in BeatRunFlowManager, which the cells write to
 * and EnterLevel reads.
 */
#include "home/beat_run/menu_dialog.h"

#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "home/beat_run/beat_run_flow_manager.h"
#include "home/beat_run/song_cell_view.h"
#include "ui/widgets/animated_button.h"
#include "ui/widgets/tab_button_hub.h"

namespace racer::home {

RACER_COMPONENT(MenuDialog);

void MenuDialog::Show() {
  Dialog::Show();
  tabButtonHub->Init();
  tabButtonHub->Select(0);
  core::Bus().Subscribe(engine::Bind<&MenuDialog::OnResults>(this));
  // Fills in the results already at hand, since the event comes only with later ones.
  OnResults({});
}

void MenuDialog::OnResults(const EventGameOver&) {
  scoreText->SetText(std::to_string(core::Context::Services<BeatRunManager>().GetTotalScore()));
  ChooseOpenSong();
}

// Selects another song if the selected one is locked, as after a reset of the scores.
void MenuDialog::ChooseOpenSong() {
  const BeatRunManager& activity = core::Context::Services<BeatRunManager>();
  // A reference, so assigning to it changes the selection in the flow manager.
  int& chosen = BeatRunFlowManager::Instance().SelectedLevelIndex;
  const auto isOpen = [&](const BeatRunLevelConfig& level) { return activity.IsOpen(level); };
  const auto& songs = activity.LevelConfigs;
  const auto first = std::ranges::find_if(songs, isOpen);
  startBtn->SetInteractable(first != songs.end());
  // Keeps a selection that is still open. If no song is open, it also stays, but the start button
  // is disabled.
  if (first == songs.end() || (chosen < std::ssize(songs) && isOpen(songs[chosen]))) return;
  // The index is used on LevelConfigs, so the songs must be ordered by ID from 1.
  chosen = first->LevelId - 1;
  // Moves the highlight, which the cells take from this event.
  core::Bus().Publish(EventItemClick{chosen});
}

void MenuDialog::InitSongList() {
  for (const BeatRunLevelConfig& level : core::Context::Services<BeatRunManager>().LevelConfigs) {
    engine::Instantiate(*songCellView, songContainer.Get()).Require<SongCellView>().Init(level);
  }
}

void MenuDialog::EnterLevel() {
  BeatRunFlowManager& flow = BeatRunFlowManager::Instance();
  // Selected index 2 starts level 3. If the run is refused, the menu stays open.
  if (flow.EnterRaceScene(flow.SelectedLevelIndex + 1)) Close();
}

bool MenuDialog::HandleBackEvent() {
  BackToActivityDialog();
  return true;
}

void MenuDialog::BackToActivityDialog() {
  Close();
  core::AudioController::PlayHomeBgm();
}

}  // namespace racer::home
