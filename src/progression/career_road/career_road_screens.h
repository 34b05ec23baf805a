#pragma once

#include <vector>

#include "core/dialog/open.h"
#include "core/items/reward_data.h"

namespace racer::progression {

// The player's way through the trophy stages, and the prizes along it.
class CareerRoadDialog;
struct CareerRoadDialogContext : core::DialogContext {
  std::int32_t BeforeExp = -1;  // trophies from which the way grows to the present ones; -1: none
  float AnimDelay = 0;          // seconds until it does
  std::int32_t DisplayedClaimIndex = -1;            // the last row shown as claimed; -1: as it is
  std::vector<core::RewardData> GrowthAnimRewards;  // shown when the player goes on
};

}  // namespace racer::progression
