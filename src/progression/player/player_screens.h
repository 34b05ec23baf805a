#pragma once

#include <cstdint>

#include "core/dialog/open.h"

namespace racer::progression {

// What the player's new level opens, and what comes next. Open it with OpenOnce.
class PlayerLevelUpgradeDialog;
struct LevelChangeCtx : core::DialogContext {
  std::int32_t LastLevel = 0, Level = 0;
  bool UnlockAnim = false;  // the level was reached just now: the game opens what it unlocks
};

}  // namespace racer::progression
