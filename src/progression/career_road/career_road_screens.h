#pragma once

#include <vector>

#include "core/dialog/open.h"
#include "core/items/reward_data.h"

namespace racer::progression {

// The career road: the trophy stages, with rewards along the way.
class CareerRoadDialog;
struct CareerRoadDialogContext : core::DialogContext {
  std::int32_t BeforeExp = -1;            // trophies from which the progress is animated; -1: none
  float AnimDelay = 0;                    // seconds before the animation
  std::int32_t DisplayedClaimIndex = -1;  // last row shown as claimed; -1: last claimed row
  std::vector<core::RewardData> GrowthAnimRewards;  // shown when the dialog closes
};

}  // namespace racer::progression
