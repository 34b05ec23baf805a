#pragma once

#include <cstdint>

#include "core/dialog/open.h"

namespace racer::progression {

// Celebrates a new trophy stage and shows what it brings.
class StagePromotionDialog;
struct StagePromotionCtx : core::DialogContext {
  std::int32_t BeforePromTrophy = 0, AfterPromTrophy = 0;
};

}  // namespace racer::progression
