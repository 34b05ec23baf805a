#pragma once

#include <cstdint>

#include "engine/base/singleton.h"

namespace racer::home {

// The ways between the screens of the beat run.
class BeatRunFlowManager : public engine::Singleton<BeatRunFlowManager> {
 public:
  std::int32_t SelectedLevelIndex = 0;  // the song that was chosen last

  void EnterMenu();
  // False when the song can't be played; the player is told.
  bool EnterRaceScene(std::int32_t levelId);
  // Everything stands still until he has answered.
  void QuitClick();

 private:
  friend Singleton;
  BeatRunFlowManager() = default;
};

}  // namespace racer::home
