/*
 * Checks how an authored Bezier path becomes a path of vertices that answers by distance or time
 * and can be exported in even steps. Three tests start from a straight path of 90 units, where x
 * equals the distance and results are easy to verify by hand; the last one goes through the maps
 * in the game's table.
 */
#include <gtest/gtest.h>

#include "net/config/boot_config_manager.h"
#include "race/track/path_export_data.h"

namespace racer::race {
namespace {

using engine::Vector3;

// Three straight pieces of 30 units each along x.
BezierPath MakeStraightPath() {
  BezierPath path;
  // Ten points make three pieces: anchors stand at indexes 0, 3, 6 and 9 with two control points
  // between neighbours, so the extra data and the angles have four entries.
  for (int i = 0; i < 10; ++i) path.points.push_back({i * 10, 0, 0});
  path.perAnchorExtraData = {{true, InnerLaneType::LeftSide, 2, 0},
                             {false, InnerLaneType::RightSide, 7, 7},
                             {true, InnerLaneType::RightSide, -1, 40},
                             {}};
  path.perAnchorNormalsAngle.assign(4, 0);
  return path;
}

TEST(Track, TimesBeyondTheEndsStopLoopOrReverse) {
  const VertexPath path(MakeStraightPath());
  EXPECT_EQ(path.GetNumPoints(), 2);  // there are no bends
  EXPECT_FLOAT_EQ(path.GetLength(), 90);
  // Time is a share of the length, so 0.25 means 22.5. Past the end, 1.25 loops to 0.25, runs back
  // to 0.75, which is 67.5, or stops at 90.
  const struct {
    float time;
    EndOfPathInstruction end;
    float x;
  } cases[] = {{0.25f, EndOfPathInstruction::Stop, 22.5f},
               {1.25f, EndOfPathInstruction::Loop, 22.5f},
               {1, EndOfPathInstruction::Loop, 0},
               {-0.25f, EndOfPathInstruction::Loop, 67.5f},
               {1.25f, EndOfPathInstruction::Reverse, 67.5f},
               {1.25f, EndOfPathInstruction::Stop, 90},
               {-3, EndOfPathInstruction::Stop, 0}};
  for (const auto& [time, end, x] : cases) {
    EXPECT_NEAR(path.GetPointAtTime(time, end).x, x, 1e-3) << time;
  }
  EXPECT_NEAR(path.GetClosestDistanceAlongPath({31, 5, 5}), 31, 1e-3);
}

TEST(Track, ExtraDataAppliesUntilNextEnabledAnchor) {
  BezierPath bent = MakeStraightPath();
  // A bump in each piece, so that there are vertices everywhere.
  for (const int control : {1, 4, 7}) bent.points[control].z = 5;
  const VertexPath path(bent);
  const auto slopeAt = [&](float x) {
    // The bumps make the path longer than 90, so x is turned into the same share of the real
    // length.
    return path.GetPointExtraAtDistance(path.GetLength() * x / 90, EndOfPathInstruction::Stop)
        .extraData.Slope;
  };
  EXPECT_EQ(slopeAt(10), 2);
  // The anchor at 30 is disabled, so its slope of 7 is skipped and the 2 from the start still
  // holds.
  EXPECT_EQ(slopeAt(45), 2);
  EXPECT_EQ(slopeAt(75), -1);
}

TEST(Track, ExportsPointsInEvenSteps) {
  const VertexPath path(MakeStraightPath());
  const PathExportDataSet set = ExportPath(path, false, 8);
  ASSERT_EQ(set.ExportPoints.size(), 12u);
  EXPECT_FLOAT_EQ(set.ExportPoints[10].distance, 80);
  // Steps of 8 would put the twelfth point at 88, but the last one has to lie at the very end.
  EXPECT_FLOAT_EQ(set.ExportPoints[11].position.x, 90);
}

// The game shows the length from the table. Athletes run to the left and right of the middle, so
// its direction must be right.
TEST(Track, EveryMapHasLevelTrackOfItsLength) {
  for (const net::MapData& map : net::BootConfigManager::Map->MapData) {
    const auto authored = LoadBezierPath(map.PathResId);
    ASSERT_TRUE(authored) << map.PathResId;
    const VertexPath path(*authored);
    EXPECT_NEAR(path.GetLength(), map.MapLength, 2) << map.MapId;
    // Stops one unit early, because a point beyond the end would be held at the end and shorten
    // the step that is compared.
    for (float distance = 0; distance + 1 < path.GetLength(); distance += 10) {
      const Vector3 way = path.GetDirectionAtDistance(distance, EndOfPathInstruction::Stop);
      const Vector3 on = path.GetPointAtDistance(distance + 1, EndOfPathInstruction::Stop) -
                         path.GetPointAtDistance(distance, EndOfPathInstruction::Stop);
      EXPECT_GT(glm::dot(way, on), 0.98f) << map.MapId;
    }
  }
  EXPECT_FALSE(LoadBezierPath("../tables/mapCfg_min1470"));
}

}  // namespace
}  // namespace racer::race
