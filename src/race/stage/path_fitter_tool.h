#pragma once

#include "engine/math/math.h"

namespace racer::race {

struct PathFitterTool {
  // The point dropped onto the ground of that object layer; where there is none near, it stays.
  // Allocates nothing.
  static engine::Vector3 FitterToGround(int layer, engine::Vector3 position);
};

}  // namespace racer::race
