/*
 * Holds the component macro for UpgradeResScene, whose members are in its header.
 */
#include "athletes/training/upgrade_res_scene.h"

namespace racer::athletes {

RACER_COMPONENT(UpgradeResScene);

}  // namespace racer::athletes
