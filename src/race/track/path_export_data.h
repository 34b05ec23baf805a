/*
 * Defines the flat form of a sampled track, in which a set holds the total length and the points
 * in order of distance. The describe macros list the fields, so that generic code can visit them
 * by name.
 */
#pragma once

#include <vector>

#include "net/config/athlete_records.h"
#include "race/track/vertex_path.h"

namespace racer::race {

using net::PathSegmentType;

struct QuaternionData {
  // The default is the identity rotation.
  float x = 0, y = 0, z = 0, w = 1;
  BOOST_DESCRIBE_CLASS(QuaternionData, (), (x, y, z, w), (), ())
};

// One of the evenly spaced points of a track.
struct PathExportData {
  engine::Vector3 position{0};
  // innerLane holds the number of an InnerLaneType, -1 or 1; the default 0 is neither side.
  int innerLane = 0, slope = 0, turnRadius = 0;
  float distance = 0;
  QuaternionData quaternion;
  BOOST_DESCRIBE_CLASS(PathExportData, (),
                       (position, innerLane, slope, turnRadius, distance, quaternion), (), ())
};

struct PathExportDataSet {
  float TotalLength = 0;
  std::vector<PathExportData> ExportPoints;
  BOOST_DESCRIBE_CLASS(PathExportDataSet, (), (TotalLength, ExportPoints), (), ())
};

// Sets coordinates that are nearly zero to zero.
engine::Vector3 NumberFormat(engine::Vector3 value);
// The spacing must be above zero, because the length is divided by it.
PathExportDataSet ExportPath(const VertexPath& path, bool isClosed, float meterBetweenPoints);
PathSegmentType CheckPointSegmentType(int slope, int turnRadius);

}  // namespace racer::race
