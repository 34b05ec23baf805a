// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/track/vertex_path.h"

#include "engine/base/object.h"

namespace racer::race {

VertexPath::VertexPath(const BezierPath& path) {}
VertexPath::Point VertexPath::GetPointExtraAtTime(float t, EndOfPathInstruction end) const {
  throw engine::MissingObject();
}
engine::Vector3 VertexPath::GetPointAtTime(float t, EndOfPathInstruction end) const { return {}; }
engine::Vector3 VertexPath::GetDirection(float t, EndOfPathInstruction end) const { return {}; }
engine::Vector3 VertexPath::GetNormal(float t, EndOfPathInstruction end) const { return {}; }
engine::Quaternion VertexPath::GetRotation(float t, EndOfPathInstruction end) const { return {}; }
float VertexPath::GetClosestTimeOnPath(engine::Vector3 point) const { return {}; }
engine::Vector3 VertexPath::GetClosestPointOnPath(engine::Vector3 point) const { return {}; }
VertexPath::TimeOnPathData VertexPath::CalculatePercentOnPathData(float t,
                                                                  EndOfPathInstruction end) const {
  return {};
}
VertexPath::TimeOnPathData VertexPath::CalculateClosestPointOnPathData(
    engine::Vector3 point) const {
  return {};
}

}  // namespace racer::race
