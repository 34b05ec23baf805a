#pragma once

#include <cstdint>

namespace racer::athletes {

// How much an item increases the power of athletes in a race, in ten-thousandths.
std::int32_t GetItemPower(std::int32_t itemId);

}  // namespace racer::athletes
