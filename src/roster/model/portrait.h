#pragma once

#include <cstdint>
#include <string>

#include "engine/base/ordered_map.h"
#include "roster/model/fashion_part_type.h"

namespace racer::roster {

// Returns the name of the icon that shows an athlete in its skin and clothes.
std::string GetPortrait(std::int32_t modelId, std::int32_t skinId,
                        const engine::OrderedMap<FashionPartType, std::int32_t>& clothes);

}  // namespace racer::roster
