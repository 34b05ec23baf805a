#pragma once

#include "core/dialog/open.h"

namespace racer::progression {

// The season pass and its offer. BattlePassManager opens them: a season may have an offer of its
// own.
class BattlePassDialog;
class BattlePassPayDialog;

}  // namespace racer::progression
