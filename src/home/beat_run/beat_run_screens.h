#pragma once

#include <functional>

#include "core/dialog/open.h"
#include "home/beat_run/beat_run_data.h"

namespace racer::home {

class MenuDialog;     // the songs and the world ranking
class BeatRunDialog;  // a run of BeatRunManager's current song

// The result of a run.
class GameOverDialog;
struct GameOverDialogCtx : core::DialogContext {
  std::function<void()> TapToContinueAction;
  BeatRunBattleRecord Record;
};

}  // namespace racer::home
