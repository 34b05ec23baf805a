/*
 * Builds a signed distance field from edges in two independent steps. Approach lowers the squared
 * distance of pixels near an edge, and Wind notes where each pixel row crosses it. DrawDistances
 * then sums the crossings along each row to tell inside from outside, and packs the signed
 * distance into a byte. The order of the edges does not matter, but their shapes must be closed,
 * or the sums would be wrong.
 */
#include "engine/text/distance_field.h"

#include <algorithm>
#include <cmath>

namespace racer::engine {
namespace {

struct Field {
  int width, height;
  std::vector<float> distance;  // squared, to the nearest edge
  std::vector<int> winding;     // the winding number minus that of the pixel to the left
};

int FirstCentre(float position, int limit) {
  return std::clamp(static_cast<int>(std::ceil(position - 0.5f)), 0, limit);
}

void Approach(Field& field, const Edge& edge) {
  const Vector2 along = edge.to - edge.from;
  // The lower bound avoids a division by zero for an edge without length.
  const float inverse = 1 / std::max(glm::dot(along, along), 1e-12f);
  const Vector2 low = glm::min(edge.from, edge.to) - DistanceOutside;
  const Vector2 high = glm::max(edge.from, edge.to) + DistanceOutside;
  const int left = FirstCentre(low.x, field.width), right = FirstCentre(high.x, field.width);
  const int top = FirstCentre(high.y, field.height);
  for (int y = FirstCentre(low.y, field.height); y < top; ++y) {
    float* row = &field.distance[static_cast<std::size_t>(y) * field.width];
    const float fromY = y + 0.5f - edge.from.y;
    for (int x = left; x < right; ++x) {
      const float fromX = x + 0.5f - edge.from.x;
      // The nearest point of the edge, from 0 at its start to 1 at its end.
      const float part = std::clamp((fromX * along.x + fromY * along.y) * inverse, 0.0f, 1.0f);
      const float dx = fromX - part * along.x, dy = fromY - part * along.y;
      row[x] = std::min(row[x], dx * dx + dy * dy);
    }
  }
}

void Wind(Field& field, const Edge& edge) {
  const bool isUp = edge.to.y > edge.from.y;
  // Rows include the lower end and exclude the upper one, so a center level with a shared corner
  // is not counted twice. Horizontal edges cover no rows, which also avoids dividing by zero
  // below.
  const Edge up = isUp ? edge : Edge{edge.to, edge.from};
  const int top = FirstCentre(up.to.y, field.height);
  for (int y = FirstCentre(up.from.y, field.height); y < top; ++y) {
    const float part = (y + 0.5f - up.from.y) / (up.to.y - up.from.y);
    const int x = FirstCentre(up.from.x + part * (up.to.x - up.from.x), field.width);
    // A crossing left of the image is clamped to column 0 and still counts; one beyond the right
    // side affects no pixel.
    if (x < field.width) {
      field.winding[static_cast<std::size_t>(y) * field.width + x] += isUp ? 1 : -1;
    }
  }
}

}  // namespace

std::vector<std::byte> DrawDistances(std::span<const Edge> edges, int width, int height) {
  const std::size_t size = static_cast<std::size_t>(width) * height;
  constexpr float Far = DistanceOutside * DistanceOutside;
  Field field{width, height, std::vector<float>(size, Far), std::vector<int>(size)};
  for (const Edge& edge : edges) {
    Approach(field, edge);
    Wind(field, edge);
  }
  std::vector<std::byte> pixels(size);
  int winding = 0;
  for (std::size_t i = 0; i < size; ++i) {
    if (i % width == 0) winding = 0;
    winding += field.winding[i];
    const float distance = std::sqrt(field.distance[i]);
    // On the edge this is 9 of 12, which gives byte 191; 3 pixels outside gives 6 of 12, byte 128.
    const float inside = (winding ? distance : -distance) + DistanceOutside;
    const float part = std::clamp(inside / DistanceRange, 0.0f, 1.0f);
    pixels[i] = static_cast<std::byte>(static_cast<int>(part * 255 + 0.5f));
  }
  return pixels;
}

}  // namespace racer::engine
