/*
 * Finds a point and a level direction on the track's center line.
 */
#include "race/track/track_line.h"

#include <algorithm>

namespace racer::race {

engine::TrackPoint GetTrackPoint(const VertexPath& path, float distance) {
  const float inside = std::clamp(distance, 0.0f, path.GetLength());
  const engine::Vector3 way = path.GetDirectionAtDistance(inside, EndOfPathInstruction::Stop);
  const engine::Vector2 forward = engine::Normalize(engine::Vector2(way.x, way.z));
  // Zero on the track and negative before its start: distance -5 gives inside 0 and beyond -5,
  // which steps back against the forward direction at the same height.
  const float beyond = distance - inside;
  return {path.GetPointAtDistance(inside, EndOfPathInstruction::Stop) +
              engine::Vector3(forward.x * beyond, 0, forward.y * beyond),
          forward};
}

}  // namespace racer::race
