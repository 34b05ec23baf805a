#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <vector>

#include "engine/math/math.h"

namespace racer::engine {

enum class ShapeKind { sphere, capsule, box, cone, torus, disc };  // named as in the files
BOOST_DESCRIBE_ENUM(ShapeKind, sphere, capsule, box, cone, torus, disc)

// A simple solid, centered on its origin. All models are built from such shapes.
struct Shape {
  ShapeKind kind = ShapeKind::sphere;
  // Full extent. Capsules and cones stand along y; a torus or disc lies flat. A disc with a height
  // is a dome, open at the bottom.
  Vector3 size{1};
  float round = 0;  // radius of the edges of a box or a cone
  float top = 0;    // upper radius of a cone, as a fraction of the lower one
  float tube = 0;   // thickness of a torus
  int steps = 0;    // segments around it, or along rounded edges of a box; 0 chooses by size
  float arc = 360;  // degrees of a torus, centered on +z; below 360 the ends taper
};

struct ShapeMesh {
  std::vector<Vector3> positions, normals;
  // Three indices per triangle, clockwise when seen from outside.
  std::vector<std::uint32_t> corners;
};

ShapeMesh MakeShape(const Shape& shape);

}  // namespace racer::engine
