#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "engine/math/math.h"

namespace racer::engine {

// A glyph drawn as distances from its edge instead of colours: one picture is then sharp at every
// size and gives outlines of any width. A byte tells how far the pixel's centre lies inside the
// shape, in pixels of the picture: 0 is DistanceOutside or more beyond the edge, 255 is
// DistanceInside or more within it.
inline constexpr float DistanceOutside = 9, DistanceInside = 3;
inline constexpr float DistanceRange = DistanceOutside + DistanceInside;

struct Edge {
  Vector2 from, to;
};

// The closed shapes that the edges surround, by the non-zero rule; y up, rows from the bottom.
std::vector<std::byte> DrawDistances(std::span<const Edge> edges, int width, int height);

}  // namespace racer::engine
