#pragma once

#include <cstdint>

#include "engine/base/singleton.h"

namespace racer::home {

// Opens the screens of the beat run.
class BeatRunFlowManager : public engine::Singleton<BeatRunFlowManager> {
 public:
  std::int32_t SelectedLevelIndex = 0;  // the song that was selected last

  void EnterMenu();
  // Returns false, and shows an error, if the song cannot be played.
  bool EnterRaceScene(std::int32_t levelId);
  // Asks whether to quit the run. The game is paused until the player answers.
  void QuitClick();

 private:
  friend Singleton;
  BeatRunFlowManager() = default;
};

}  // namespace racer::home
