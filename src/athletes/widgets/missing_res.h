#pragma once

#include "core/items/reward_data.h"

namespace racer::athletes {

// Offers the player the shortest way to get an item that they lack.
void OfferMissingRes(const core::RewardData& lack);

}  // namespace racer::athletes
