/*
 * Samples a track at a fixed spacing into plain records, and derives the kind of a stretch from
 * its slope and turn radius.
 */
#include "race/track/path_export_data.h"

#include <cmath>

namespace racer::race {

engine::Vector3 NumberFormat(engine::Vector3 value) {
  for (int i = 0; i < 3; ++i) {
    // The limit itself is kept: -0.0004 becomes 0, but 0.001 stays.
    if (std::abs(value[i]) < 0.001f) value[i] = 0;
  }
  return value;
}

PathExportDataSet ExportPath(const VertexPath& path, bool isClosed, float meterBetweenPoints) {
  const EndOfPathInstruction end =
      isClosed ? EndOfPathInstruction::Loop : EndOfPathInstruction::Stop;
  PathExportDataSet set;
  set.TotalLength = path.GetLength();
  // A track of 100 m with a spacing of 30 m gives 4 points, at 0, 30, 60 and 100 m. The last one
  // is moved from 90 m to the end, so the final gap can be longer than the others.
  const int count = static_cast<int>(path.GetLength() / meterBetweenPoints) + 1;
  set.ExportPoints.reserve(count);
  for (int i = 0; i < count; ++i) {
    const float distance =
        i == count - 1 ? path.GetLength() : static_cast<float>(i) * meterBetweenPoints;
    const VertexPath::Point point = path.GetPointExtraAtDistance(distance, end);
    const engine::Quaternion rotation = path.GetRotationAtDistance(distance, end);
    set.ExportPoints.push_back({NumberFormat(point.position),
                                static_cast<int>(point.extraData.InnerLaneType),
                                point.extraData.Slope,
                                point.extraData.TurnRadius,
                                distance,
                                {rotation.x, rotation.y, rotation.z, rotation.w}});
  }
  return set;
}

PathSegmentType CheckPointSegmentType(int slope, int turnRadius) {
  // Slope takes precedence over the radius: slope 2 with radius 50 is Uphill, not Curve.
  if (slope != 0) return slope < 1 ? PathSegmentType::Downhill : PathSegmentType::Uphill;
  return turnRadius != 0 ? PathSegmentType::Curve : PathSegmentType::Straight;
}

}  // namespace racer::race
