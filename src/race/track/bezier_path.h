#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/text_form.h"
#include "engine/math/math.h"

// The courses of race tracks, shared by game and server. Independent of scenes and graphics.
namespace racer::race {

enum class PathSpace { xyz = 0, xy = 1, xz = 2 };
BOOST_DESCRIBE_ENUM(PathSpace, xyz, xy, xz)

enum class InnerLaneType { LeftSide = -1, RightSide = 1 };
BOOST_DESCRIBE_ENUM(InnerLaneType, LeftSide, RightSide)

// The properties of a stretch of track, from its anchor to the next enabled anchor.
struct PointExtraData {
  bool Enable = false;
  race::InnerLaneType InnerLaneType = race::InnerLaneType::RightSide;
  int Slope = 0;       // positive uphill, negative downhill
  int TurnRadius = 0;  // 0 on straights
  friend bool operator==(const PointExtraData&, const PointExtraData&) = default;
  BOOST_DESCRIBE_CLASS(PointExtraData, (), (Enable, InnerLaneType, Slope, TurnRadius), (), ())
};

// A track as it is stored: anchors with two control points between each pair.
struct BezierPath {
  bool isClosed = false;
  PathSpace space = PathSpace::xyz;
  float globalNormalsAngle = 0;  // degrees
  bool flipNormals = false;
  float vertexPathMaxAngleError = 0.3f;  // degrees
  float vertexPathMinVertexSpacing = 0.01f;
  std::vector<engine::Vector3> points;
  std::vector<PointExtraData> perAnchorExtraData;
  std::vector<float> perAnchorNormalsAngle;  // degrees
  BOOST_DESCRIBE_CLASS(BezierPath, (),
                       (isClosed, space, globalNormalsAngle, flipNormals, vertexPathMaxAngleError,
                        vertexPathMinVertexSpacing, points, perAnchorExtraData,
                        perAnchorNormalsAngle),
                       (), ())

  int GetNumPoints() const { return static_cast<int>(points.size()); }
  int GetNumSegments() const { return GetNumPoints() / 3; }
  std::array<engine::Vector3, 4> GetPointsInSegment(int index) const;
};

// Loads a track from assets/tracks by its name in the map table. Returns null if it is missing or
// invalid. Thread-safe.
std::shared_ptr<const BezierPath> LoadBezierPath(const std::string& pathResId);

}  // namespace racer::race
