/*
 * Puts points on the ground with a ray that goes straight down from above them.
 */
#include "race/stage/path_fitter_tool.h"

#include <array>

#include "engine/physics/queries.h"

namespace racer::race {

engine::Vector3 PathFitterTool::FitterToGround(int layer, engine::Vector3 position) {
  return FitterToGround(1u << (layer % 32), position);
}

engine::Vector3 PathFitterTool::FitterToGround(std::uint32_t layerMask, engine::Vector3 position) {
  // For a point at height 5, the ray runs from 8 down to −2.
  constexpr float Above = 3, Reach = 10;
  const engine::Ray ray{position + engine::Vector3(0, Above, 0), {0, -1, 0}};
  engine::RayHit hit;
  return engine::Raycast(ray, hit, Reach, layerMask) ? hit.point : position;
}

}  // namespace racer::race
