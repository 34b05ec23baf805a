#pragma once

#include "core/items/reward_data.h"

namespace racer::athletes {

// The player needs something that he has too little of: offers the shortest way to it.
void OfferMissingRes(const core::RewardData& lack);

}  // namespace racer::athletes
