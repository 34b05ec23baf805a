/*
 * Records where the object has been and draws a ribbon through these points. Each late update ages
 * the points, drops the expired ones and, while emitting, adds one if the object has moved far
 * enough. Draw only reads them, so several cameras can each build their own ribbon from the same
 * points.
 */
#include "engine/effects/trail.h"

#include "engine/loop/time.h"

namespace racer::engine {

RACER_COMPONENT(Trail);

void Trail::OnEnabled() {
  WorldGraphic::OnEnabled();
  Clear();
  points.reserve(32);
}

Trail::Point Trail::MakePoint() const {
  return {GetTransform().GetPosition(), GetTransform().GetRight(), 0};
}

void Trail::OnLateUpdate() {
  constexpr float Shortest = 0.05f;  // length of a piece, relative to the width
  for (Point& point : points) point.age += Time::Delta();
  // Ages fall from front to back, so everything before the first young point has expired.
  points.erase(points.begin(),
               std::ranges::find_if(points, [&](const Point& point) { return point.age < time; }));
  if (!isEmitting) return;
  const Vector3 position = GetTransform().GetPosition();
  // With a width of 0.3, a new point needs more than 0.015 units of movement.
  const bool hasMoved = points.empty() || glm::distance(points.back().position, position) >
                                              Shortest * std::max(width, 0.01f);
  if (hasMoved) points.push_back(MakePoint());
}

void Trail::Draw(const Camera& camera, GraphicMesh& mesh) {
  if (points.empty() || time <= 0) return;
  constexpr float Tip = 0.15f;  // the part of the ribbon that becomes wider behind the object
  const Vector3 eye = camera.GetTransform().GetPosition();
  const float scale = GetTransform().GetWorldScale().x;
  // The newest piece ends at the object itself.
  const std::size_t count = points.size() + isEmitting;
  const auto at = [&](std::size_t i) { return i < points.size() ? points[i] : MakePoint(); };
  std::array<GraphicVertex, 2> last;
  for (std::size_t i = 0; i < count; ++i) {
    const Point point = at(i);
    // The direction comes from both neighbours; at either end, the point itself replaces the
    // missing one.
    const Vector3 along = at(std::min(i + 1, count - 1)).position - at(i ? i - 1 : 0).position;
    const Vector3 toEye =
        camera.isOrthographic ? -camera.GetTransform().GetForward() : eye - point.position;
    const Vector3 side = isFlat ? point.side : Normalize(glm::cross(toEye, along));
    const float part = point.age / time;
    // With a time of 0.5 seconds, a point starts with no width and reaches its full breadth after
    // 0.075 seconds.
    const float breadth = Lerp(width, endWidth, part) * std::min(part / Tip, 1.0f);
    const Vector3 half = side * (breadth * scale / 2);
    std::array<GraphicVertex, 2> next;
    for (const int end : {0, 1}) {
      next[end].position = point.position + (end ? half : -half);
      next[end].coordinate = {0, end ? 1 : -1};
      // A box that is endless along the trail, so that only its long edges are smooth.
      next[end].shape = {1000, 1, 0, 0};
      next[end].kind = GraphicKind::Box;
      next[end].color = ToBytes(Lerp(color, endColor, part));
    }
    if (i > 0) mesh.AddQuad({last[0], next[0], next[1], last[1]});
    last = next;
  }
}

}  // namespace racer::engine
