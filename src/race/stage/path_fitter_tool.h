#pragma once

#include <cstdint>

#include "engine/math/math.h"

namespace racer::race {

struct PathFitterTool {
  // Projects a point onto the ground of a layer, or of all layers in a mask. Returns the point
  // unchanged if no ground is near. Allocates no memory.
  static engine::Vector3 FitterToGround(int layer, engine::Vector3 position);
  static engine::Vector3 FitterToGround(std::uint32_t layerMask, engine::Vector3 position);
};

}  // namespace racer::race
