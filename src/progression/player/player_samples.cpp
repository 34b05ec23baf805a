#include "core/dialog/samples.h"
#include "progression/player/player_screens.h"

namespace racer::progression {

RACER_SAMPLE(PlayerLevelUpgradeDialog) {
  core::Open<PlayerLevelUpgradeDialog>(LevelChangeCtx{{}, 5, 7, true});
}

}  // namespace racer::progression
