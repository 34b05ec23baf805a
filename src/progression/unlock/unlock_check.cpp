// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "progression/unlock/unlock_check.h"

namespace racer::progression {

bool UnlockCheck::ModelUnlock(net::ModuleType moduleType) { return {}; }

}  // namespace racer::progression
