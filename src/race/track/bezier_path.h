#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/text_form.h"
#include "engine/math/math.h"

// The lines along which races run, as game and server know them: without a scene and without
// graphics.
namespace racer::race {

enum class PathSpace { xyz = 0, xy = 1, xz = 2 };
BOOST_DESCRIBE_ENUM(PathSpace, xyz, xy, xz)

enum class InnerLaneType { LeftSide = -1, RightSide = 1 };
BOOST_DESCRIBE_ENUM(InnerLaneType, LeftSide, RightSide)

// What a stretch of the track is like. It holds from its anchor to the next enabled one.
struct PointExtraData {
  bool Enable = false;
  race::InnerLaneType InnerLaneType = race::InnerLaneType::RightSide;
  int Slope = 0;       // above 0 uphill, below it downhill
  int TurnRadius = 0;  // 0 on straights
  friend bool operator==(const PointExtraData&, const PointExtraData&) = default;
  BOOST_DESCRIBE_CLASS(PointExtraData, (), (Enable, InnerLaneType, Slope, TurnRadius), (), ())
};

// A track as it is authored: anchors with two control points between each pair.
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

// From assets/tracks, by the name that the map table gives. Null when there is none or it is
// damaged. For any thread.
std::shared_ptr<const BezierPath> LoadBezierPath(const std::string& pathResId);

}  // namespace racer::race
