#pragma once

#include <vector>

#include "race/track/bezier_path.h"

namespace racer::race {

// How a path continues beyond its ends. The map table uses the same values.
enum class EndOfPathInstruction { Loop = 0, Reverse = 1, Stop = 2 };
BOOST_DESCRIBE_ENUM(EndOfPathInstruction, Loop, Reverse, Stop)

// A track as used in races: a polyline that approximates the curve, with direction, normal and
// properties at each vertex. A time is a fraction of the length, from 0 to 1; with Loop, 1 is the
// start again.
class VertexPath {
 public:
  struct Point {
    engine::Vector3 position;
    const PointExtraData& extraData;
  };

  explicit VertexPath(const BezierPath& path);

  float GetLength() const { return length; }
  int GetNumPoints() const { return static_cast<int>(localPoints.size()); }
  engine::Vector3 GetPoint(int index) const { return localPoints[index]; }
  engine::Vector3 GetNormal(int index) const { return localNormals[index]; }
  const PointExtraData& GetExtraData(int index) const { return localPointsExtraData[index]; }

  Point GetPointExtraAtTime(float t, EndOfPathInstruction end) const;
  engine::Vector3 GetPointAtTime(float t, EndOfPathInstruction end) const;
  engine::Vector3 GetDirection(float t, EndOfPathInstruction end) const;
  engine::Vector3 GetNormal(float t, EndOfPathInstruction end) const;
  engine::Quaternion GetRotation(float t, EndOfPathInstruction end) const;

  Point GetPointExtraAtDistance(float distance, EndOfPathInstruction end) const {
    return GetPointExtraAtTime(distance / length, end);
  }
  engine::Vector3 GetPointAtDistance(float distance, EndOfPathInstruction end) const {
    return GetPointAtTime(distance / length, end);
  }
  engine::Vector3 GetDirectionAtDistance(float distance, EndOfPathInstruction end) const {
    return GetDirection(distance / length, end);
  }
  engine::Quaternion GetRotationAtDistance(float distance, EndOfPathInstruction end) const {
    return GetRotation(distance / length, end);
  }

  float GetClosestTimeOnPath(engine::Vector3 point) const;
  engine::Vector3 GetClosestPointOnPath(engine::Vector3 point) const;
  float GetClosestDistanceAlongPath(engine::Vector3 point) const {
    return GetClosestTimeOnPath(point) * length;
  }

 private:
  struct TimeOnPathData {
    int previousIndex, nextIndex;
    float percentBetweenIndices;
  };
  TimeOnPathData CalculatePercentOnPathData(float t, EndOfPathInstruction end) const;
  TimeOnPathData CalculateClosestPointOnPathData(engine::Vector3 point) const;

  std::vector<engine::Vector3> localPoints, localTangents, localNormals;
  std::vector<PointExtraData> localPointsExtraData;
  std::vector<float> times;
  float length = 0;
  bool isClosedLoop = false;
};

}  // namespace racer::race
