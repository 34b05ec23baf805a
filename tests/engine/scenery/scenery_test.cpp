/*
 * Checks that scenery is placed repeatably and off the track, that the land stays just below the
 * track, and that a built map can be rebuilt or closed into a ring. Tracks are plain functions
 * from a distance to a point and a direction, so the tests can pass winding, circular or nearly
 * closed lines to the same code. Placement and land are tested directly, whereas a full build runs
 * as a task that must finish before its result is read.
 */
#include "engine/scenery/scenery.h"

#include "engine/render/light.h"
#include "engine/scenery/land.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

// A hilly track that runs out, around a half circle, and back beside itself.
TrackPoint Wind(float distance) {
  // The half circle is Pi * 45, about 141 long, so the way back starts at about 291 and runs at x
  // = 90, parallel to the way out. The height swings between 0 and 12.
  constexpr float Straight = 150, Radius = 45, Arc = Pi * Radius;
  const float height = 6 - 6 * std::cos(distance / 25);
  if (distance < Straight) return {{0, height, distance}, {0, 1}};
  if (distance < Straight + Arc) {
    const float turn = (distance - Straight) / Radius;
    return {{Radius * (1 - std::cos(turn)), height, Straight + Radius * std::sin(turn)},
            {std::sin(turn), std::cos(turn)}};
  }
  return {{2 * Radius, height, 2 * Straight + Arc - distance}, {0, -1}};
}
constexpr float Length = 400, Width = 12;

TEST(SceneryTest, SameSeedPlacesSamePieces) {
  const TrackLine circle = [](float d) {
    const float a = d / 60;
    return TrackPoint{{60 * (1 - std::cos(a)), 0, 60 * std::sin(a)}, {std::sin(a), std::cos(a)}};
  };
  // These totals hold for seed 101 only. The sum of the scales catches changes in size that leave
  // the number of pieces the same.
  const struct {
    int theme;
    std::size_t pieces;
    double scales;
  } cases[] = {{1, 144, 166.399}, {3, 147, 173.822}, {4, 130, 145.933}, {10, 121, 124.766}};
  for (const auto& [id, pieces, scales] : cases) {
    const auto placed = PlaceScenery(*FindTheme(id), circle, 120, Width, 101);
    EXPECT_EQ(placed.size(), pieces) << id;
    double sum = 0;
    for (const PlacedPiece& piece : placed) sum += piece.scale;
    EXPECT_NEAR(sum, scales, 0.001) << id;
  }
}

TEST(SceneryTest, PiecesKeepOffTheTrack) {
  for (const PlacedPiece& piece : PlaceScenery(*FindTheme("Farm"), &Wind, Length, Width, 7)) {
    // Pieces with a rise are exempt. The others are measured on the ground plane against a sample
    // of the track every 5 meters.
    for (float distance = 0; distance <= Length && piece.rise == 0; distance += 5) {
      const Vector3 way = Wind(distance).position - piece.position;
      ASSERT_GT(std::hypot(way.x, way.z), Width / 2) << piece.model;
    }
  }
}

TEST(SceneryTest, TheGroundNeverCoversTheTrack) {
  const Land land(&Wind, 0, Length, Width);
  float deepest = 0;
  for (float distance = 5; distance < Length - 5; distance += 0.7f) {
    // The track reaches 6 to each side, so the outer samples lie half a meter beyond its edges.
    for (const float side : {-6.5f, -3.0f, 0.0f, 3.0f, 6.5f}) {
      const Vector3 point = Wind(distance).Beside(side);
      // The gap must stay positive or the land would show through the track.
      const float depth = point.y - land.GetHeight(point.x, point.z);
      ASSERT_GT(depth, 0.01f) << distance << " " << side;
      deepest = std::max(deepest, depth);
    }
  }
  EXPECT_LT(deepest, 1);  // the sides of the track are 1 m high, and must reach the ground
}

class SceneryBuildTest : public test::EngineTest {
 protected:
  void Build(const TrackLine& line, float length) {
    // The build spreads over frames, so the helper runs the engine until the task has ended.
    const TaskId building = StartTask(scenery, scenery.Build(line, length));
    ASSERT_TRUE(WaitFor([&] { return !IsTaskRunning(building); }));
  }

  Scenery& scenery = SceneObject::Create("map").AddComponent<Scenery>();
};

TEST_F(SceneryBuildTest, RebuildingReplacesEverything) {
  // The second pass builds over the first in the same component. Anything left from "Sweet", such
  // as a second light or a lollipop, would show up below.
  for (const char* theme : {"Sweet", "City"}) {
    scenery.theme = theme;
    Build(&Wind, Length);
    scenery.PlaceAcross("Def_Decal_Finish_Line_1", Length);
    Run(0);
  }
  EXPECT_EQ(Light::GetAll().size(), 1u);
  EXPECT_TRUE(scenery.GetObject().Find("Def_Decal_Finish_Line_1"));
  EXPECT_TRUE(scenery.GetObject().Find("CityHouseA"));
  EXPECT_FALSE(scenery.GetObject().Find("SweetLollipop"));
  EXPECT_GT(scenery.GetTrack()->mesh->GetData().vertices.size(), 1000u);
}

// A full lap, except for the last meters.
TrackPoint Oval(float distance) {
  // A full circle is about 377 long, so a build of 360 leaves a gap of some 17 meters that the
  // track has to close itself.
  constexpr float Radius = 60;
  const float way = distance / Radius;
  return {{Radius * std::sin(way), 0, Radius * std::cos(way)}, {std::cos(way), -std::sin(way)}};
}

TEST_F(SceneryBuildTest, RoundTrackClosesWithoutOverlap) {
  Build(&Oval, 360);
  EXPECT_TRUE(scenery.IsRound());
  const MeshData& mesh = scenery.GetTrack()->mesh->GetData();
  // Counts the triangles that cover a point, seen from above. One layer is right: 0 would be a
  // hole and 2 an overlap.
  const auto countLayers = [&](Vector3 at) {
    int layers = 0;
    for (std::size_t i = 0; i < mesh.parts[0].size(); i += 3) {
      int left = 0;
      for (int corner = 0; corner < 3; ++corner) {
        const Vector3 from = mesh.vertices[mesh.parts[0][i + corner]].position - at;
        const Vector3 to = mesh.vertices[mesh.parts[0][i + (corner + 1) % 3]].position - at;
        left += from.x * to.z > from.z * to.x;
      }
      // A point is inside if it is on the same side of all three edges, so 0 and 3 both count,
      // whichever way the triangle winds.
      layers += left % 3 == 0;
    }
    return layers;
  };
  // The last distance, 365.3, lies beyond the built 360 and tests the closing piece.
  for (const float distance : {1.0f, 20.3f, 180.3f, 350.3f, 365.3f}) {
    EXPECT_EQ(countLayers(Oval(distance).Beside(0.8f)), 1) << distance;
  }
}

}  // namespace
}  // namespace racer::engine
