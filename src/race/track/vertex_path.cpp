/*
 * Turns a Bezier track into straight pieces between vertices and answers queries by time or by
 * nearest point. The constructor splits the curves, then computes a normal, the anchor data and a
 * time for each vertex. These lists share one index, so they must keep the same length and order.
 * A query by time finds the two vertices around it and mixes their values; a query by position
 * projects the point onto the pieces and mixes in the same way.
 */
#include "race/track/vertex_path.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace racer::race {

using engine::Vector3;

namespace {

constexpr float Accuracy = 10;  // samples per unit of a curve's estimated length

using Segment = std::array<Vector3, 4>;

Vector3 EvaluateCurve(const Segment& p, float t) {
  const float s = 1 - t;
  return s * s * s * p[0] + 3 * s * s * t * p[1] + 3 * s * t * t * p[2] + t * t * t * p[3];
}

// The length of the result depends on the control points, so Add normalizes it before storing it
// as a tangent.
Vector3 EvaluateCurveDerivative(const Segment& p, float t) {
  const float s = 1 - t;
  return 3 * s * s * (p[1] - p[0]) + 6 * s * t * (p[2] - p[1]) + 3 * t * t * (p[3] - p[2]);
}

// Overestimates on purpose of density: a straight curve of 10 units with its control points in
// order gives 10 + 10 / 2 = 15, and so 150 samples.
float EstimateCurveLength(const Segment& p) {
  const float control =
      glm::distance(p[0], p[1]) + glm::distance(p[1], p[2]) + glm::distance(p[2], p[3]);
  return glm::distance(p[0], p[3]) + control / 2;
}

// The change of direction at b on the way from a to c, in degrees.
float AngleError(Vector3 a, Vector3 b, Vector3 c) {
  // Double precision preserves the tiny angles between close samples. With atan2, the vectors need
  // no unit length, and coinciding points give 0 instead of a division by zero.
  const glm::dvec3 there = b - a, on = c - b;
  return static_cast<float>(
      glm::degrees(std::atan2(glm::length(glm::cross(there, on)), glm::dot(there, on))));
}

// The angle is positive if the cross product of the two vectors points along the axis, and
// negative if it points against it.
float SignedAngle(Vector3 from, Vector3 to, Vector3 axis) {
  const float angle =
      glm::degrees(std::atan2(glm::length(glm::cross(from, to)), glm::dot(from, to)));
  return glm::dot(axis, glm::cross(from, to)) < 0 ? -angle : angle;
}

// The axis must have unit length, since angleAxis does not normalize it.
Vector3 Turn(Vector3 vector, float degrees, Vector3 axis) {
  return glm::angleAxis(glm::radians(degrees), axis) * vector;
}

// Splits the curves into straight pieces, which are shorter in bends.
struct PathSplit {
  std::vector<Vector3> vertices, tangents;
  std::vector<float> lengths;
  // Holds the vertex index of each anchor, one entry more than there are segments. On a closed
  // track, the last entry stands for the first anchor again.
  std::vector<int> anchorVertexMap;
  Vector3 minimum, maximum;

  explicit PathSplit(const BezierPath& path) : path(path) {
    const Segment first = path.GetPointsInSegment(0);
    minimum = maximum = previousPoint = lastAddedPoint = first[0];
    // A segment adds only points after its own start, so the very first vertex has to be added
    // here.
    Add(first[0], EvaluateCurveDerivative(first, 0));
    anchorVertexMap.push_back(0);
    for (int index = 0; index < path.GetNumSegments(); ++index) {
      SplitSegment(path.GetPointsInSegment(index), index == path.GetNumSegments() - 1);
      // Only the last segment forces a vertex at its end. An inner anchor maps to the latest
      // vertex added so far, which can lie before the anchor.
      anchorVertexMap.push_back(static_cast<int>(vertices.size()) - 1);
    }
  }

 private:
  void SplitSegment(const Segment& points, bool isLast) {
    const float divisions = std::max(1.0f, std::ceil(EstimateCurveLength(points) * Accuracy));
    const float increment = 1 / divisions;
    for (float t = increment; t <= 1; t += increment) {
      // Adding up increments can miss 1 by rounding. The last step is therefore recognized by its
      // successor passing 1, and t is then set to exactly 1, which also ends the loop.
      const bool isLastPoint = isLast && t + increment > 1;
      if (isLastPoint) t = 1;
      const Vector3 point = EvaluateCurve(points, t);
      const Vector3 next = EvaluateCurve(points, t + increment);
      // The first angle catches sharp bends, the second one gentle bends that add up. At 0.01
      // degrees per step, the first stays below a limit of 0.3, but the second exceeds it after
      // about 60 steps.
      const float error =
          std::max(AngleError(previousPoint, point, next), AngleError(lastAddedPoint, point, next));
      if (isLastPoint || (error > path.vertexPathMaxAngleError &&
                          sinceLastVertex >= path.vertexPathMinVertexSpacing)) {
        Add(point, EvaluateCurveDerivative(points, t));
      } else {
        sinceLastVertex += glm::distance(point, previousPoint);
      }
      previousPoint = point;
    }
  }

  void Add(Vector3 point, Vector3 direction) {
    // Needs lastAddedPoint to be still the previous vertex, so that field is updated at the end.
    lengths.push_back(lengths.empty() ? 0 : lengths.back() + glm::distance(lastAddedPoint, point));
    vertices.push_back(point);
    tangents.push_back(engine::Normalize(direction));
    minimum = glm::min(minimum, point);
    maximum = glm::max(maximum, point);
    sinceLastVertex = 0;
    lastAddedPoint = point;
  }

  const BezierPath& path;
  // The previous sample and the last vertex. Both carry over from one segment to the next, so a
  // bend at an anchor is measured too.
  Vector3 previousPoint, lastAddedPoint;
  float sinceLastVertex = 0;
};

// Carries the first normal along the path without twisting it.
std::vector<Vector3> MakeNormals(const PathSplit& split, Vector3 up) {
  Vector3 axis = up;
  // With up (0, 1, 0) and a tangent (0, 0, 1), the first normal is (1, 0, 0). The two must not be
  // parallel, or the cross product is zero.
  std::vector<Vector3> normals{engine::Normalize(glm::cross(up, split.tangents[0]))};
  for (std::size_t i = 1; i < split.vertices.size(); ++i) {
    const Vector3 way = split.vertices[i] - split.vertices[i - 1];
    const float squared = glm::dot(way, way);
    // Coinciding vertices give no direction to mirror along, so the axis is kept.
    if (squared > 0) {
      // Mirrors the axis and the old tangent along the way between the vertices. The second
      // mirroring below brings the mirrored tangent onto the new one. Two mirrorings make a
      // rotation, so the axis follows the bend without extra twist, and on a straight it stays
      // unchanged.
      const Vector3 mirrored = axis - way * (2 / squared * glm::dot(way, axis));
      const Vector3 tangent =
          split.tangents[i - 1] - way * (2 / squared * glm::dot(way, split.tangents[i - 1]));
      const Vector3 turn = split.tangents[i] - tangent;
      const float turned = glm::dot(turn, turn);
      axis = turned > 0 ? mirrored - turn * (2 / turned * glm::dot(turn, mirrored)) : mirrored;
    }
    normals.push_back(engine::Normalize(glm::cross(axis, split.tangents[i])));
  }
  return normals;
}

// Turns the normals gradually, so that on a closed track the last normal matches the first.
void CloseNormals(const PathSplit& split, std::vector<Vector3>& normals) {
  const float angle = SignedAngle(normals.back(), normals.front(), split.tangents[0]);
  if (std::abs(angle) <= 0.1f) return;
  for (std::size_t i = 1; i < normals.size(); ++i) {
    // With 5 normals and an angle of 40 degrees, the normals turn by 0, 10, 20, 30 and 40 degrees.
    // The first one stays as it is.
    const float share = static_cast<float>(i) / static_cast<float>(normals.size() - 1);
    normals[i] = Turn(normals[i], angle * share, split.tangents[i]);
  }
}

// Applies the anchors' rotations, interpolated between them.
void TurnNormals(const BezierPath& path, const PathSplit& split, std::vector<Vector3>& normals) {
  const int anchors = static_cast<int>(path.perAnchorNormalsAngle.size());
  const int spans = static_cast<int>(split.anchorVertexMap.size()) - 1;
  for (int anchor = 0; anchor < spans; ++anchor) {
    // On a closed track with 4 angles, the fourth span leads from anchor 3 back to anchor 0.
    const int next = path.isClosed ? (anchor + 1) % anchors : anchor + 1;
    const float start = path.perAnchorNormalsAngle[anchor] + path.globalNormalsAngle;
    const float end = path.perAnchorNormalsAngle[next] + path.globalNormalsAngle;
    // Takes the shorter way round: from 350 to 10 degrees it turns by 20, not by -340.
    const float difference = std::remainder(end - start, 360.0f);
    const int from = split.anchorVertexMap[anchor], to = split.anchorVertexMap[anchor + 1];
    // The end vertex of a span belongs to the next span, or it would be turned twice. The last
    // span has no successor and includes it.
    const int count = to - from + (anchor == spans - 1 ? 1 : 0);
    for (int i = 0; i < count; ++i) {
      // A single vertex takes the end angle, which avoids dividing by zero.
      const float share = count == 1 ? 1 : static_cast<float>(i) / static_cast<float>(count - 1);
      normals[from + i] =
          Turn(normals[from + i], start + difference * share, split.tangents[from + i]);
    }
  }
}

std::vector<Vector3> GetNormals(const BezierPath& path, const PathSplit& split) {
  const Vector3 size = split.maximum - split.minimum;
  // A track that extends 200 units in z and 5 in y gets y as its up direction.
  const Vector3 up = size.z > size.y ? Vector3(0, 1, 0) : Vector3(0, 0, 1);
  std::vector<Vector3> normals;
  if (path.space == PathSpace::xyz) {
    normals = MakeNormals(split, up);
    // Closing comes before the anchors' rotations, so that it evens out only the drift of the
    // carried normals and not the rotations that the anchors ask for.
    if (path.isClosed) CloseNormals(split, normals);
    TurnNormals(path, split, normals);
    if (path.flipNormals) {
      for (Vector3& normal : normals) normal = -normal;
    }
  } else {
    // Here each normal depends on its own tangent alone; the anchors' angles and the global angle
    // are not applied.
    for (const Vector3& tangent : split.tangents) {
      normals.push_back(glm::cross(tangent, up) * (path.flipNormals ? 1.0f : -1.0f));
    }
  }
  return normals;
}

std::vector<PointExtraData> GetExtraDataOfVertices(const BezierPath& path, const PathSplit& split) {
  std::vector<PointExtraData> data(split.vertices.size());
  PointExtraData current;
  for (std::size_t anchor = 0; anchor + 1 < split.anchorVertexMap.size(); ++anchor) {
    // A disabled anchor continues the data of the last enabled one; before the first enabled
    // anchor, the defaults apply. The vertex shared by two stretches is written twice, and the
    // later stretch wins.
    if (path.perAnchorExtraData[anchor].Enable) current = path.perAnchorExtraData[anchor];
    for (int i = split.anchorVertexMap[anchor]; i <= split.anchorVertexMap[anchor + 1]; ++i) {
      data[i] = current;
    }
  }
  return data;
}

}  // namespace

VertexPath::VertexPath(const BezierPath& path) : isClosedLoop(path.isClosed) {
  PathSplit split(path);
  length = split.lengths.back();
  // The negated comparison also rejects NaN. A zero length would break the division that makes the
  // times.
  if (!(length > 0)) throw std::invalid_argument("a track without length");
  localNormals = GetNormals(path, split);
  localPointsExtraData = GetExtraDataOfVertices(path, split);
  // The helpers above still read the vertices and tangents of the split, so these are moved out
  // only now.
  localPoints = std::move(split.vertices);
  localTangents = std::move(split.tangents);
  // Lengths 0, 25 and 100 become times 0, 0.25 and 1.
  for (const float at : split.lengths) times.push_back(at / length);
}

VertexPath::TimeOnPathData VertexPath::CalculatePercentOnPathData(float t,
                                                                  EndOfPathInstruction end) const {
  switch (end) {
    case EndOfPathInstruction::Loop:
      // Time -0.25 becomes 0.75. Time 1 becomes 0 in the next line, so the end of a loop is its
      // start.
      if (t < 0) t += std::ceil(-t);
      t = std::fmod(t, 1.0f);
      break;
    case EndOfPathInstruction::Reverse:
      // Runs back after the end: 1.25 gives 0.75, and 2 gives 0 again.
      t = 1 - std::abs(t - 2 * std::floor(t / 2) - 1);
      break;
    case EndOfPathInstruction::Stop:
      t = engine::Clamp01(t);
      break;
  }
  int previous = 0, next = GetNumPoints() - 1;
  // The first guess assumes evenly spaced vertices; the search then halves the range. With times
  // 0, 0.1, 0.2 and 1, t = 0.5 starts at vertex 2, ends between vertices 2 and 3, and gives the
  // share 0.3 / 0.8 = 0.375.
  int i = std::clamp(static_cast<int>(std::nearbyint(t * static_cast<float>(next))), 0, next);
  do {
    (t <= times[i] ? next : previous) = i;
    i = (previous + next) / 2;
  } while (next - previous > 1);
  const float span = times[next] - times[previous];
  // At t = 0, both indices can be 0, and coinciding vertices have equal times. The share is then
  // 0.
  return {previous, next, span > 0 ? engine::Clamp01((t - times[previous]) / span) : 0};
}

Vector3 VertexPath::GetPointAtTime(float t, EndOfPathInstruction end) const {
  return GetPointExtraAtTime(t, end).position;
}

VertexPath::Point VertexPath::GetPointExtraAtTime(float t, EndOfPathInstruction end) const {
  const TimeOnPathData at = CalculatePercentOnPathData(t, end);
  // The anchor data is not mixed but taken from the vertex before. A time that equals a later
  // vertex's time still belongs to the piece before it, so new data begins just past that vertex.
  return {engine::Lerp(localPoints[at.previousIndex], localPoints[at.nextIndex],
                       at.percentBetweenIndices),
          localPointsExtraData[at.previousIndex]};
}

Vector3 VertexPath::GetDirection(float t, EndOfPathInstruction end) const {
  const TimeOnPathData at = CalculatePercentOnPathData(t, end);
  // The mix is returned without normalizing, so between differing tangents it can be shorter than
  // 1.
  return engine::Lerp(localTangents[at.previousIndex], localTangents[at.nextIndex],
                      at.percentBetweenIndices);
}

Vector3 VertexPath::GetNormal(float t, EndOfPathInstruction end) const {
  const TimeOnPathData at = CalculatePercentOnPathData(t, end);
  return engine::Lerp(localNormals[at.previousIndex], localNormals[at.nextIndex],
                      at.percentBetweenIndices);
}

engine::Quaternion VertexPath::GetRotation(float t, EndOfPathInstruction end) const {
  return engine::LookRotation(GetDirection(t, end), GetNormal(t, end));
}

VertexPath::TimeOnPathData VertexPath::CalculateClosestPointOnPathData(Vector3 point) const {
  TimeOnPathData closest{0, 0, 0};
  float smallest = std::numeric_limits<float>::max();
  // A closed track also checks the piece from the last vertex to the first. It has no length,
  // because the last vertex repeats the first, and the share below is then 0.
  const int pieces = isClosedLoop ? GetNumPoints() : GetNumPoints() - 1;
  for (int i = 0; i < pieces; ++i) {
    const int next = (i + 1) % GetNumPoints();
    const Vector3 way = localPoints[next] - localPoints[i];
    const float squared = glm::dot(way, way);
    // Projects the point onto the piece. For a piece from 0 to 10 and a point at 12, 120 / 100 =
    // 1.2 is clamped to 1, the end of the piece.
    const float share =
        squared > 0 ? engine::Clamp01(glm::dot(point - localPoints[i], way) / squared) : 0;
    const Vector3 offset = point - (localPoints[i] + way * share);
    const float distance = glm::dot(offset, offset);
    // Squared distances are enough to compare. Of equally near pieces, the first one is kept.
    if (distance >= smallest) continue;
    smallest = distance;
    closest = {i, next, share};
  }
  return closest;
}

float VertexPath::GetClosestTimeOnPath(Vector3 point) const {
  const TimeOnPathData at = CalculateClosestPointOnPathData(point);
  // Times grow evenly with length along a straight piece, so the share of the piece is also the
  // share between its two times.
  return engine::Lerp(times[at.previousIndex], times[at.nextIndex], at.percentBetweenIndices);
}

Vector3 VertexPath::GetClosestPointOnPath(Vector3 point) const {
  const TimeOnPathData at = CalculateClosestPointOnPathData(point);
  return engine::Lerp(localPoints[at.previousIndex], localPoints[at.nextIndex],
                      at.percentBetweenIndices);
}

}  // namespace racer::race
