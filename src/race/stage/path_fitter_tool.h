#pragma once

#include "engine/math/math.h"

namespace racer::race {

struct PathFitterTool {
  // Projects a point onto the ground of the layer. Returns the point unchanged if no ground is
  // near. Allocates no memory.
  static engine::Vector3 FitterToGround(int layer, engine::Vector3 position);
};

}  // namespace racer::race
