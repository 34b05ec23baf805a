#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <vector>

#include "engine/math/math.h"

namespace racer::engine {

enum class ShapeKind { sphere, capsule, box, cone, torus, disc };  // as the files name them
BOOST_DESCRIBE_ENUM(ShapeKind, sphere, capsule, box, cone, torus, disc)

// A simple smooth solid around its origin; all models are made of them.
struct Shape {
  ShapeKind kind = ShapeKind::sphere;
  // The full extent. A capsule and a cone stand along y, a torus and a disc lie flat. A disc with a
  // height is a dome, open below.
  Vector3 size{1};
  float round = 0;  // radius of the edges of a box or a cone
  float top = 0;    // upper radius of a cone as a part of the lower one
  float tube = 0;   // thickness of a torus
  int steps = 0;    // around; along the rounded edges of a box. 0: as its size needs
};

struct ShapeMesh {
  std::vector<Vector3> positions, normals;
  // Three a triangle, clockwise seen from outside.
  std::vector<std::uint32_t> corners;
};

ShapeMesh MakeShape(const Shape& shape);

}  // namespace racer::engine
