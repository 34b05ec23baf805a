/*
 * Opens the warning with power 1130 and grade 2, without and with the name of a stronger athlete.
 */
#include "core/dialog/samples.h"
#include "modes/selection/select_hard.h"

namespace racer::modes {

RACER_SAMPLE(SelectHardDialog) { core::Open<SelectHardDialog>(SelectHardCtx{{}, 1130, 2, {}}); }
RACER_SAMPLE(SelectHardDialog, OthersAreStronger) {
  core::Open<SelectHardDialog>(SelectHardCtx{{}, 1130, 2, {}, "Willow (1480)"});
}

}  // namespace racer::modes
