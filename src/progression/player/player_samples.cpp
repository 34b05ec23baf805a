/*
 * Registers two samples of the level dialog: a celebrated rise from 5 to 7, and a lookup of level
 * 7.
 */
#include "core/dialog/samples.h"
#include "progression/player/player_screens.h"

namespace racer::progression {

RACER_SAMPLE(PlayerLevelUpgradeDialog) {
  core::Open<PlayerLevelUpgradeDialog>(LevelChangeCtx{{}, 5, 7, true});
}
RACER_SAMPLE(PlayerLevelUpgradeDialog, LookedUp) {
  core::Open<PlayerLevelUpgradeDialog>(LevelChangeCtx{{}, 6, 7, false});
}

}  // namespace racer::progression
