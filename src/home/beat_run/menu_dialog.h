#pragma once

#include "core/dialog/dialog.h"
#include "home/beat_run/beat_run_manager.h"
#include "home/beat_run/beat_run_screens.h"

namespace racer::engine {
class Text;
}
namespace racer::ui {
class AnimatedButton;
class TabButtonHub;
}  // namespace racer::ui

namespace racer::home {

// The menu of the beat run: all songs with the player's results, and the world ranking.
class MenuDialog : public core::Dialog<> {
 public:
  void Show() override;
  bool HandleBackEvent() override;

  // Called when the first tab is initialized.
  void InitSongList();
  void EnterLevel();
  void BackToActivityDialog();

 private:
  void OnResults(const EventGameOver&);
  void ChooseOpenSong();

  // A SongCellView to copy, and the parent of the copies.
  engine::Ref<engine::SceneObject> songCellView, songContainer;
  engine::Ref<engine::Text> scoreText;  // total of all songs
  engine::Ref<ui::TabButtonHub> tabButtonHub;
  engine::Ref<ui::AnimatedButton> startBtn;

  BOOST_DESCRIBE_CLASS(MenuDialog, (Dialog<>), (InitSongList, EnterLevel, BackToActivityDialog), (),
                       (songCellView, songContainer, scoreText, tabButtonHub, startBtn))
};

}  // namespace racer::home
