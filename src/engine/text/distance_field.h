#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "engine/math/math.h"

namespace racer::engine {

// An image of a glyph that has distances from its edge instead of colors. One image is sharp at
// every size and allows outlines of any width. Each byte is how far the pixel's center is inside
// the shape, in pixels of the image: 0 is DistanceOutside or more beyond the edge, 255 is
// DistanceInside or more within it.
inline constexpr float DistanceOutside = 9, DistanceInside = 3;
inline constexpr float DistanceRange = DistanceOutside + DistanceInside;

struct Edge {
  Vector2 from, to;
};

// Draws the closed shapes that the edges form, by the non-zero rule; y up, rows from the bottom.
std::vector<std::byte> DrawDistances(std::span<const Edge> edges, int width, int height);

}  // namespace racer::engine
