#include "athletes/selection/select_hard.h"
#include "core/dialog/samples.h"

namespace racer::athletes {

RACER_SAMPLE(SelectHardDialog) { core::Open<SelectHardDialog>(SelectHardCtx{{}, 1130, 2, {}}); }

}  // namespace racer::athletes
