#pragma once

#include <cstdint>

#include "core/dialog/open.h"

namespace racer::athletes {

// The badges of an athlete, to be kept or drawn anew.
class AthleteBadgeListDialog;
struct AthleteBadgeListCtx : core::DialogContext {
  std::int32_t AthId = 0;
};

}  // namespace racer::athletes
