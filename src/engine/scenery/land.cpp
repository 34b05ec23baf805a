/*
 * Builds a height field around a track and turns it into a mesh. The constructor samples the
 * track, lays a grid around the samples and stores a ground height and track distance for each
 * crossing. GetHeight interpolates between these crossings over the same triangles that MakeMesh
 * emits, so queried heights match the drawn ground. Patches are laid on top with GetHeight and go
 * into the same mesh part.
 */
#include "engine/scenery/land.h"

#include <cmath>

namespace racer::engine {
namespace {

constexpr float Cell = 6;

// Returns the grid's coordinates along one axis: even steps around the track, then a few wide ones
// to the horizon.
std::vector<float> MakeGrid(float min, float max) {
  // With min 0 and max 10, the lines are -360, -200, -120, then -60, -54 and so on up to 66, then
  // 130, 210 and 370. They must ascend, because FindCell searches them by bisection.
  constexpr float Margin = 60, Far[] = {60, 140, 300};
  std::vector<float> lines;
  for (int i = 2; i >= 0; --i) lines.push_back(min - Margin - Far[i]);
  for (float at = min - Margin; at < max + Margin; at += Cell) lines.push_back(at);
  for (const float way : Far) lines.push_back(max + Margin + way);
  return lines;
}

// Returns the index of the last line at or before `at`. Leaving the first and last line out of the
// search limits the result to 0 through size - 2, so that a line always follows. Positions outside
// the grid thus use the outermost cell, and GetHeight extends its slope.
std::size_t FindCell(const std::vector<float>& lines, float at) {
  const auto next = std::upper_bound(lines.begin() + 1, lines.end() - 1, at);
  return static_cast<std::size_t>(next - lines.begin() - 1);
}

}  // namespace

Land::Land(const TrackLine& line, float from, float to, float width) : width(width) {
  Vector3 min = line(from).position, max = min;
  for (float distance = from; distance <= to; distance += 2) {
    track.push_back(line(distance).position);
    min = glm::min(min, track.back());
    max = glm::max(max, track.back());
  }
  // The samples must be complete by now: they set the extent of the grid, and FindTrack reads all
  // of them for each crossing.
  columns = MakeGrid(min.x, max.x);
  rows = MakeGrid(min.z, max.z);
  points.reserve(rows.size() * columns.size());
  for (const float z : rows) {
    for (const float x : columns) points.push_back(FindTrack(x, z));
  }
}

// Averages the track's height, where closer parts count more. On slopes, the ground is lower, so
// that its large cells never stick out of the track.
Land::Near Land::FindTrack(float x, float z) const {
  constexpr float Below = 0.05f, DeepestOnSlopes = 0.5f;
  float weights = 0, sum = 0, squares = 0, nearest = std::numeric_limits<float>::max();
  for (const Vector3& point : track) {
    const float dx = point.x - x, dz = point.z - z, squared = dx * dx + dz * dz;
    // The added 1 avoids a division by zero on a sample. A sample at distance 0 weighs 1, one at
    // distance 3 only 1/100.
    const float weight = 1 / ((squared + 1) * (squared + 1));
    weights += weight;
    sum += point.y * weight;
    squares += point.y * point.y * weight;
    nearest = std::min(nearest, squared);
  }
  const float height = sum / weights;
  // The weighted standard deviation of the heights, which is 0 on level track. Rounding can make
  // the difference slightly negative, so it is limited to 0 before the root. The ground ends up
  // 0.05 to 0.55 below the average.
  const float spread = std::sqrt(std::max(0.0f, squares / weights - height * height));
  return {height - Below - std::min(spread, DeepestOnSlopes), std::sqrt(nearest)};
}

float Land::GetHeight(float x, float z) const {
  const std::size_t column = FindCell(columns, x), row = FindCell(rows, z);
  const float u = (x - columns[column]) / (columns[column + 1] - columns[column]);
  const float v = (z - rows[row]) / (rows[row + 1] - rows[row]);
  // `near` and `far` point to the cell's corners in this row and the next; index 1 is the next
  // column.
  const Near* near = &points[row * columns.size() + column];
  const Near* far = near + columns.size();
  // The two triangles of the cell meet where u and v add up to 1.
  return u + v < 1 ? near[0].height + u * (near[1].height - near[0].height) +
                         v * (far[0].height - near[0].height)
                   : far[1].height + (1 - u) * (far[0].height - far[1].height) +
                         (1 - v) * (near[1].height - far[1].height);
}

MeshData Land::MakeMesh(const Theme::Ground& look, std::uint32_t seed) const {
  constexpr float NearUntil = 10, FarFrom = 80;
  MeshData mesh;
  mesh.parts.resize(1);
  const std::size_t width = columns.size();
  for (std::size_t i = 0; i < points.size(); ++i) {
    const float x = columns[i % width], z = rows[i / width];
    // The height differences span 2 units along each axis, hence the 2 as the vertical part before
    // normalizing.
    const Vector3 normal(GetHeight(x - 1, z) - GetHeight(x + 1, z), 2,
                         GetHeight(x, z - 1) - GetHeight(x, z + 1));
    // 0 at distance 10 from the track, 0.5 at 45 and 1 at 80.
    const float far = (points[i].distance - NearUntil) / (FarFrom - NearUntil);
    mesh.vertices.push_back({.position = {x, points[i].height, z},
                             .normal = Normalize(normal),
                             .color = Lerp(look.near, look.far, far)});
  }
  for (std::size_t row = 0; row + 1 < rows.size(); ++row) {
    for (std::size_t column = 0; column + 1 < width; ++column) {
      const auto a = static_cast<std::uint32_t>(row * width + column);
      const auto b = a + 1, c = a + static_cast<std::uint32_t>(width), d = c + 1;
      // Both triangles share the edge from b to c, which is the line u + v = 1 in GetHeight.
      // Changing the diagonal here requires the same change there.
      mesh.parts[0].insert(mesh.parts[0].end(), {a, c, b, b, c, d});
    }
  }
  if (look.patch.empty()) return mesh;
  SeededRandom random(seed);
  const auto between = [&](double from, double to) {
    return static_cast<float>(from + (to - from) * random.Next());
  };
  // Each sample draws all its random numbers before the distance test, so a rejected patch does
  // not shift the numbers of later ones.
  for (const Vector3& point : track) {
    const Vector2 center(point.x + between(-45, 45), point.z + between(-45, 45));
    const Vector2 size(between(1, 5), between(1, 5));
    // Next stays below 1, so the index stays below the number of colors.
    const Color& color = look.patch[static_cast<std::size_t>(random.Next() * look.patch.size())];
    // Half the track, a gap of 1 and half the longer side of the patch: width 6 and size 4 by 2
    // need more than 3 + 1 + 2 = 6. The local `width` counts columns, hence `this->`.
    const float free = this->width / 2 + 1 + std::max(size.x, size.y) / 2;
    if (FindTrack(center.x, center.y).distance > free) AddPatch(mesh, center, size, color);
  }
  return mesh;
}

void Land::AddPatch(MeshData& mesh, Vector2 center, Vector2 size, const Color& color) const {
  constexpr int Corners = 14;
  constexpr float Above = 0.03f;
  // Taken before any vertex is added, so that it is the index of the center.
  const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
  const auto add = [&](Vector2 at) {
    mesh.vertices.push_back(
        {.position = {at.x, GetHeight(at.x, at.y) + Above, at.y}, .color = color});
  };
  add(center);
  for (std::uint32_t i = 0; i < Corners; ++i) {
    const float turn = 2 * Pi * static_cast<float>(i) / Corners;
    add(center + Vector2(std::cos(turn), std::sin(turn)) * size / 2.0f);
    // A fan around the center, wound like the ground's triangles. The remainder makes the last
    // triangle end at the first corner.
    mesh.parts[0].insert(mesh.parts[0].end(),
                         {first, first + 1 + (i + 1) % Corners, first + 1 + i});
  }
}

}  // namespace racer::engine
