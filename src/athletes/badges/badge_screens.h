#pragma once

#include <cstdint>

#include "core/dialog/open.h"

namespace racer::athletes {

// An athlete's badges, which the player can keep or reroll.
class AthleteBadgeListDialog;
struct AthleteBadgeListCtx : core::DialogContext {
  std::int32_t AthId = 0;
};

}  // namespace racer::athletes
