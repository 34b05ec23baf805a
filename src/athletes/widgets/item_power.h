#pragma once

#include <cstdint>

namespace racer::athletes {

// How much stronger an item makes athletes in a race, in ten-thousandths of their power.
std::int32_t GetItemPower(std::int32_t itemId);

}  // namespace racer::athletes
