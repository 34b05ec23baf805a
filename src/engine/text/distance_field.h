#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "engine/math/math.h"

namespace racer::engine {

// An image of a glyph that has distances from its edge instead of colors. One image is sharp at
// every size and allows outlines of any width. Each byte says how far the center of its pixel is
// inside the shape: 0 means at least DistanceOutside pixels outside the edge, 255 means at least
// DistanceInside pixels inside.
inline constexpr float DistanceOutside = 9, DistanceInside = 3;
inline constexpr float DistanceRange = DistanceOutside + DistanceInside;

struct Edge {
  Vector2 from, to;
};

// Returns the distance field of the closed shapes that the edges form, filled by the non-zero rule.
// y points up, and the first row is at the bottom.
std::vector<std::byte> DrawDistances(std::span<const Edge> edges, int width, int height);

}  // namespace racer::engine
