/*
 * Turns the description of a simple solid into triangles with a normal at each point. Each call to
 * MakeShape uses a fresh ShapeMaker: Make picks the number of segments, the routine for the kind
 * adds points and triangles to the shared mesh, and FaceOutwards finishes the list. The routines
 * may therefore add triangles in either winding and even without an area, but their normals must
 * point out of the solid. Balls, capsules and domes share a half ball, and cones are an outline
 * turned around y.
 */
#include "engine/model/shapes.h"

#include <array>
#include <cmath>
#include <stdexcept>

namespace racer::engine {
namespace {

// A point of an outline that is revolved around the y axis. A radius of 1 is half of the width.
struct OutlinePoint {
  // y is a true height, whereas Turn multiplies the radius by two half widths, so that one outline
  // also serves oval cones.
  float radius, y;
  Vector2 normal;
  bool endsSurface = false;  // no triangles between this point and the next
};

class ShapeMaker {
 public:
  ShapeMesh Make(const Shape& shape) {
    const int steps = shape.steps > 0 ? shape.steps : GetUsualSteps(shape);
    switch (shape.kind) {
      case ShapeKind::sphere:
        MakeBall(shape.size / 2.0f, GetRings(steps), 0);
        break;
      case ShapeKind::capsule:
        MakeCapsule(shape.size, GetRings(steps));
        break;
      case ShapeKind::box:
        MakeBox(shape.size / 2.0f, shape.round, steps);
        break;
      case ShapeKind::cone:
        MakeCone(shape, steps);
        break;
      case ShapeKind::torus:
        MakeTorus(shape.size, shape.tube, shape.arc, steps);
        break;
      case ShapeKind::disc:
        shape.size.y > 0 ? MakeDome(shape.size, GetRings(steps)) : MakeDisc(shape.size, steps);
        break;
    }
    FaceOutwards();
    return std::move(mesh);
  }

 private:
  // Returns more steps for larger shapes.
  static int GetUsualSteps(const Shape& shape) {
    if (shape.kind == ShapeKind::box) return shape.round > 0.12f ? 2 : 1;
    const float extent = std::max({shape.size.x, shape.size.y, shape.size.z});
    constexpr std::pair<float, int> Limits[] = {
        {0.06f, 6}, {0.16f, 8}, {0.4f, 10}, {0.9f, 12}, {2, 14}};
    // The limits must ascend, since the first one above the extent wins: 0.3 gives 10 steps, and
    // exactly 2 gives 16.
    for (const auto& [limit, steps] : Limits) {
      if (extent < limit) return steps;
    }
    return 16;
  }
  // Converts segments around the shape into rings from pole to equator. The equator gets 4 points
  // per ring, so 14 steps become 4 rings with 16 points there.
  static int GetRings(int steps) { return std::max(1, (steps + 2) / 4); }

  std::uint32_t Add(Vector3 position, Vector3 normal) {
    mesh.positions.push_back(position);
    mesh.normals.push_back(glm::normalize(normal));
    return static_cast<std::uint32_t>(mesh.positions.size() - 1);
  }
  void AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    mesh.corners.insert(mesh.corners.end(), {a, b, c});
  }
  // Takes two opposite edges that run the same way, a to b and c to d, not four points in turn.
  void AddQuad(std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d) {
    AddTriangle(a, b, c);
    AddTriangle(b, d, c);
  }
  // Connects two closed rows of `length` points each.
  void JoinRows(std::uint32_t row, std::uint32_t nextRow, int length) {
    for (int i = 0; i < length; ++i) {
      const std::uint32_t a = i, b = (i + 1) % length;
      AddQuad(row + a, row + b, nextRow + a, nextRow + b);
    }
  }

  // Turns all triangles to face the way of their normals, and removes triangles without an area.
  void FaceOutwards() {
    std::size_t kept = 0;
    for (std::size_t i = 0; i < mesh.corners.size(); i += 3) {
      auto [a, b, c] = std::array{mesh.corners[i], mesh.corners[i + 1], mesh.corners[i + 2]};
      const Vector3 origin = mesh.positions[a];
      const Vector3 face = glm::cross(mesh.positions[b] - origin, mesh.positions[c] - origin);
      // The length of face is twice the area. This drops the triangles between coinciding points,
      // as at the tip of a cone or the ends of an arc.
      if (glm::dot(face, face) < 1e-16f) continue;
      if (glm::dot(face, mesh.normals[a] + mesh.normals[b] + mesh.normals[c]) < 0) std::swap(b, c);
      for (const std::uint32_t corner : {a, b, c}) mesh.corners[kept++] = corner;
    }
    mesh.corners.resize(kept);
  }

  // Adds half a ball in rings from the pole to the equator. Ring i has 4 * i points, so that all
  // triangles are of similar size. Returns the first point of the equator.
  std::uint32_t AddHalfBall(int rings, const auto& add) {
    std::uint32_t above = 0, row = 0;
    for (int i = 0; i <= rings; ++i) {
      const float slope = Pi / 2 * static_cast<float>(i) / static_cast<float>(rings);
      const int count = std::max(1, 4 * i);
      for (int j = 0; j < count; ++j) {
        const float turn = 2 * Pi * static_cast<float>(j) / static_cast<float>(count);
        const std::uint32_t added = add(Vector3(std::sin(slope) * std::cos(turn), std::cos(slope),
                                                std::sin(slope) * std::sin(turn)));
        if (j == 0) row = added;
      }
      if (i > 0) JoinRings(above, row, i);
      above = row;
    }
    return row;
  }
  // Connects ring i to the one above it. In each quarter, i points below face i - 1 points above.
  void JoinRings(std::uint32_t above, std::uint32_t below, int i) {
    const auto upper = [&](int quarter, int j) {
      // Above ring 1 there is only the pole, and the remainder would divide by zero. Further out
      // it wraps the last quarter: for i = 2, quarter 3 and j = 1 give (3 + 1) % 4 = 0.
      return above + static_cast<std::uint32_t>(i > 1 ? (quarter * (i - 1) + j) % (4 * i - 4) : 0);
    };
    const auto lower = [&](int quarter, int j) {
      return below + static_cast<std::uint32_t>((quarter * i + j) % (4 * i));
    };
    for (int quarter = 0; quarter < 4; ++quarter) {
      for (int j = 0; j < i; ++j) {
        AddTriangle(upper(quarter, j), lower(quarter, j), lower(quarter, j + 1));
        if (j < i - 1) AddTriangle(upper(quarter, j), lower(quarter, j + 1), upper(quarter, j + 1));
      }
    }
  }

  // Adds a ball, or a capsule if there is a gap between the two halves.
  void MakeBall(Vector3 radius, int rings, float halfGap) {
    std::uint32_t equators[2];
    for (const int side : {0, 1}) {
      const float up = side == 0 ? 1 : -1;
      equators[side] = AddHalfBall(rings, [&](Vector3 point) {
        point.y *= up;
        // Dividing by the radius, not multiplying, gives the normal of an ellipsoid. Mirroring the
        // lower half reverses its winding, which FaceOutwards corrects.
        return Add(point * radius + Vector3(0, up * halfGap, 0), point / radius);
      });
    }
    // Without a gap the two equators coincide and have equal normals, so there is nothing to join.
    if (halfGap > 0) JoinRows(equators[0], equators[1], 4 * rings);
  }

  // The rounded ends are as high as half the larger width: size (1, 2, 1) gives a radius and a
  // half gap of 0.5. A shorter one, such as (1, 0.8, 1), becomes an ellipsoid of that height.
  void MakeCapsule(Vector3 size, int rings) {
    const float radius = std::max(size.x, size.z) / 2, halfGap = size.y / 2 - radius;
    const bool isLong = halfGap > 1e-6f;
    MakeBall({size.x / 2, isLong ? radius : size.y / 2, size.z / 2}, rings, isLong ? halfGap : 0);
  }

  // Shifts the half ball down by half its height, so that the pole is at size.y / 2 and the rim at
  // -size.y / 2.
  void MakeDome(Vector3 size, int rings) {
    AddHalfBall(rings, [&](Vector3 point) {
      const Vector3 position(point.x * size.x / 2, (point.y - 0.5f) * size.y, point.z * size.z / 2);
      return Add(position, point / Vector3(size.x, 2 * size.y, size.z));
    });
  }

  void MakeDisc(Vector3 size, int steps) {
    const std::uint32_t center = Add(Vector3(0), {0, 1, 0});
    for (int i = 0; i < steps; ++i) {
      const float turn = 2 * Pi * static_cast<float>(i) / static_cast<float>(steps);
      Add(Vector3(std::cos(turn) * size.x, 0, std::sin(turn) * size.z) / 2.0f, {0, 1, 0});
      AddTriangle(center, center + 1 + i, center + 1 + (i + 1) % steps);
    }
  }

  void MakeBox(Vector3 half, float round, int steps) {
    // A larger radius would make the core negative: with half = (0.5, 0.1, 0.5), a round of 0.2 is
    // cut to 0.1.
    const float radius = std::min({round, half.x, half.y, half.z});
    radius > 1e-6f ? MakeRoundBox(half, radius, steps) : MakeSharpBox(half);
  }

  void MakeSharpBox(Vector3 half) {
    for (int axis = 0; axis < 3; ++axis) {
      for (const float side : {-1.0f, 1.0f}) {
        Vector3 normal(0), u(0), v(0);
        normal[axis] = side;
        u[(axis + 1) % 3] = 1;
        v[(axis + 2) % 3] = 1;
        const std::uint32_t first = Add((normal - u - v) * half, normal);
        Add((normal + u - v) * half, normal);
        Add((normal - u + v) * half, normal);
        Add((normal + u + v) * half, normal);
        AddQuad(first, first + 1, first + 2, first + 3);
      }
    }
  }

  // Adds rows of points from top to bottom, each around the four corners.
  void MakeRoundBox(Vector3 half, float radius, int steps) {
    const Vector3 core = half - radius;
    const int length = 4 * (steps + 1), rows = 2 * (steps + 1);
    const auto bow = [&](int step) {
      return Pi / 2 * static_cast<float>(step) / static_cast<float>(steps);
    };
    // Rows `steps` and `steps + 1` both have a rise of 0, one at the upper and one at the lower
    // end of the walls. With one step, the rows rise by 90, 0, 0 and -90 degrees.
    for (int row = 0; row < rows; ++row) {
      const bool isUpper = row <= steps;
      const float rise = isUpper ? Pi / 2 - bow(row) : -bow(row - steps - 1);
      for (int corner = 0; corner < 4; ++corner) {
        const Vector3 side(corner == 0 || corner == 3 ? 1 : -1, isUpper ? 1 : -1,
                           corner < 2 ? 1 : -1);
        for (int step = 0; step <= steps; ++step) {
          const float turn = Pi / 2 * static_cast<float>(corner) + bow(step);
          const Vector3 normal(std::cos(rise) * std::cos(turn), std::sin(rise),
                               std::cos(rise) * std::sin(turn));
          Add(side * core + normal * radius, normal);
        }
      }
    }
    for (int row = 0; row + 1 < rows; ++row) JoinRows(row * length, (row + 1) * length, length);
    // In the first and last row the points of each corner coincide, so one per corner is enough
    // for the flat face. Corner 3 comes before 2 to suit the order of AddQuad.
    for (const int row : {0, rows - 1}) {
      const std::uint32_t first = row * length, next = steps + 1;
      AddQuad(first, first + next, first + 3 * next, first + 2 * next);
    }
  }

  void MakeTorus(Vector3 size, float tube, float arc, int steps) {
    const bool isRing = arc >= 360;
    const int around = !isRing ? 3 : steps <= 10 ? 4 : std::max(5, (2 * steps + 3) / 6);
    const float height = (size.y > 0 ? size.y : tube) / 2;
    const int rows = isRing ? steps : steps + 1;
    for (int i = 0; i < rows; ++i) {
      const float part = static_cast<float>(i) / static_cast<float>(steps);
      const float turn = isRing ? 2 * Pi * part : Pi / 2 + arc * Pi / 180 * (part - 0.5f);
      // An arc shrinks to a point at both ends, so it needs no caps. The sine of Pi can round to
      // just below zero, which has no real root.
      const float taper = isRing ? 1 : std::sqrt(std::max(0.0f, std::sin(Pi * part)));
      const Vector3 out(std::cos(turn), 0, std::sin(turn));
      for (int j = 0; j < around; ++j) {
        const float angle =
            2 * Pi * static_cast<float>(j) / static_cast<float>(around) + (isRing ? 0 : Pi / 2);
        const float c = std::cos(angle), s = std::sin(angle);
        // The size is the outer extent: size 1 and tube 0.2 put the section between the radii 0.3
        // and 0.5.
        const Vector3 radius = (size - tube + c * tube * taper) / 2.0f;
        Add(Vector3(out.x * radius.x, s * height * taper, out.z * radius.z),
            out * (2 * c / tube) + Vector3(0, s / height, 0));
      }
    }
    // An arc has one row more than it has steps, so the remainder wraps around only for a full
    // ring.
    for (int i = 0; i < steps; ++i) JoinRows(i * around, (i + 1) % rows * around, around);
  }

  void MakeCone(const Shape& shape, int steps) {
    const float radius = std::max(shape.size.x, shape.size.z) / 2, upper = radius * shape.top;
    const float height = shape.size.y, h = height / 2;
    const float slant = std::hypot(height, radius - upper);
    // A radius of 3, a height of 4 and no top give slant 5, side (0.8, 0.6) and along (-0.6, 0.8).
    const Vector2 side(height / slant, (radius - upper) / slant);   // normal of the side
    const Vector2 along((upper - radius) / slant, height / slant);  // upward direction of the side
    const bool hasMiddles = steps >= 14;
    std::vector<OutlinePoint> outline;
    const auto add = [&](Vector2 at, Vector2 normal) {
      outline.push_back({at.x / radius, at.y, normal});
    };
    // Adds a rounded edge from a to b, around the corner.
    const auto addEdge = [&](Vector2 corner, Vector2 a, Vector2 normalA, Vector2 b,
                             Vector2 normalB) {
      add(a, normalA);
      if (hasMiddles) add((a + corner * 2.0f + b) / 4.0f, Normalize(normalA + normalB));
      add(b, normalB);
    };
    // Adds the corner twice, once with the normal of each surface, and leaves the two unjoined,
    // which keeps the shading sharp.
    const auto addHardEdge = [&](Vector2 corner, Vector2 normalA, Vector2 normalB) {
      add(corner, normalA);
      outline.back().endsSurface = true;
      add(corner, normalB);
    };
    const Vector2 down(0, -1), up(0, 1);
    // With 0.45 of the slant at most for each end, two rounded edges cannot overlap on the side.
    const float soft = std::min({shape.round, slant * 0.45f, radius * 0.9f});
    add({0, -h}, down);
    const Vector2 foot(radius, -h), head(upper, h);
    if (soft > 0) {
      addEdge(foot, foot - Vector2(soft, 0), down, foot + along * soft, side);
    } else {
      addHardEdge(foot, down, side);
    }
    if (upper > 1e-6f) {
      const float softTop = std::min({shape.round, upper * 0.9f, slant * 0.45f});
      if (softTop > 0) {
        addEdge(head, head - along * softTop, side, head - Vector2(softTop, 0), up);
      } else {
        addHardEdge(head, side, up);
      }
      add({0, h}, up);
    } else if (soft > 0) {
      // The blunt tip stays below the full height. For radius 3, height 4 and round 0.5, tip is
      // 0.8, and the outline ends at 2 - 0.8 * 0.8 * 0.5 = 1.68.
      const float tip = std::min(soft * 1.6f, slant * 0.5f);
      add(head - along * tip, side);
      add(head - along * tip * Vector2(0.5f, 0.62f), {side.x * 0.7f, 0.7f});
      add(head - Vector2(0, along.y * tip * 0.5f), up);
    } else {
      add(head, side);
    }
    Turn(outline, shape.size.x / 2, shape.size.z / 2, steps);
  }

  void Turn(const std::vector<OutlinePoint>& outline, float x, float z, int steps) {
    for (const OutlinePoint& point : outline) {
      for (int i = 0; i < steps; ++i) {
        const float turn = 2 * Pi * static_cast<float>(i) / static_cast<float>(steps);
        const float c = std::cos(turn), s = std::sin(turn);
        // Dividing by the half widths tilts the normals of an oval cone correctly. For a round one
        // it changes just their length, which Add normalizes.
        Add({point.radius * x * c, point.y, point.radius * z * s},
            {point.normal.x * c / x, point.normal.y / std::max(x, z), point.normal.x * s / z});
      }
    }
    for (std::size_t i = 0; i + 1 < outline.size(); ++i) {
      if (!outline[i].endsSurface) JoinRows(i * steps, (i + 1) * steps, steps);
    }
  }

  // Must be empty when a shape is started: Turn, MakeRoundBox and MakeTorus count their rows from
  // point 0.
  ShapeMesh mesh;
};

}  // namespace

ShapeMesh MakeShape(const Shape& shape) { return ShapeMaker().Make(shape); }

}  // namespace racer::engine
