#pragma once

#include "core/dialog/open.h"

namespace racer::progression {

// The season pass and its offer. Open them with BattlePassManager, because a season may have its
// own offer dialog.
class BattlePassDialog;
class BattlePassPayDialog;

}  // namespace racer::progression
