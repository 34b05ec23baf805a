#pragma once

#include <cstdint>

#include "engine/base/ordered_map.h"
#include "roster/model/fashion_part_type.h"

namespace racer::roster {

// Which athlete a 3D model shows, and what it wears.
struct BigAnimalData {
  std::int32_t AthleteId = 0;
  std::int32_t ModelId = 0;  // the species
  std::int32_t SkinId = 0;   // 0: none
  engine::OrderedMap<FashionPartType, std::int32_t> FashionDict;
  engine::OrderedMap<std::int32_t, std::int32_t> TraitDict;
};

}  // namespace racer::roster
