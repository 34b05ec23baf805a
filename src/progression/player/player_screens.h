#pragma once

#include <cstdint>

#include "core/dialog/open.h"

namespace racer::progression {

// Shows what the player's new level unlocks, and what comes next. Open it with OpenOnce.
class PlayerLevelUpgradeDialog;
struct LevelChangeCtx : core::DialogContext {
  std::int32_t LastLevel = 0, Level = 0;
  bool UnlockAnim = false;  // the level was just reached, so its features are unlocked now
};

}  // namespace racer::progression
