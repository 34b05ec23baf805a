/*
 * Opens the level upgrade dialog with fixed values, for viewing it alone.
 */
#include "core/dialog/samples.h"
#include "economy/player/player_screens.h"

namespace racer::economy {

RACER_SAMPLE(PlayerLevelUpgradeDialog) {
  core::Open<PlayerLevelUpgradeDialog>(LevelChangeCtx{{}, 5, 7, true});
}

}  // namespace racer::economy
