#pragma once

#include <vector>

#include "core/dialog/dialog.h"
#include "core/items/reward_data.h"

namespace racer::progression {

struct CareerRoadDialogContext : core::DialogContext {
  std::int32_t BeforeExp = -1;  // trophies from which the way grows to the present ones
  float AnimDelay = 0;
  std::vector<core::RewardData> GrowthAnimRewards;  // told while it grows
};

// The player's way through the trophy stages.
struct CareerRoadDialog {
  // Set by the dialog when the program starts.
  static inline void (*ShowDialog)(CareerRoadDialogContext context) = nullptr;
};

}  // namespace racer::progression
