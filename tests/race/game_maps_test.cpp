/*
 * Checks the race maps in two ways: which animals a map recommends to a player, and whether the
 * scenery leaves the track free. The first part looks up the GameMaps service and changes the
 * player's trophies between calls. The second loads the configured maps one after another, samples
 * points along the path and measures the distance from the scenery's vertices to them. Loading
 * takes several frames, so nothing of a map is read before its loader reports completion.
 */
#include "race/stage/game_maps.h"

#include "economy/resources/currency_manager.h"
#include "engine/model/model.h"
#include "net/config/boot_config_manager.h"
#include "race/stage/map_loader.h"
#include "race/stage/path_creator.h"
#include "race/track/track_line.h"
#include "support/player_test.h"

namespace racer::race {
namespace {

class GameMapsTest : public test::PlayerTest {};

TEST_F(GameMapsTest, RecommendsOnlyUnlockedAnimals) {
  auto* const maps = core::Context::FindService<GameMaps>();
  EXPECT_EQ(maps->GetMapData(101)->ScenesType, MapThemeType::Farm);
  EXPECT_FALSE(maps->GetMapData(7));

  // 102 is unlocked at 4500 trophies, and 1502 at 2400. There is no animal 9.
  const race::MapData map{.RecommendAnimals = {102, 9, 1502, 502, 1102, 2102, 402, 802}};
  const struct {
    int trophies;
    std::vector<std::int32_t> animals;
  } cases[] = {{0, {502, 1102}},
               {199, {502, 1102}},
               {200, {502, 1102, 2102}},
               {2400, {1502, 502, 1102, 2102}},
               {100'000, {102, 1502, 502, 1102}}};
  for (const auto& [trophies, animals] : cases) {
    core::Context::Services<economy::CurrencyManager>().SyncData({601, trophies}, true);
    EXPECT_EQ(maps->GetMapRecommendAnimals(map), animals) << trophies;
  }
  EXPECT_TRUE(maps->GetMapRecommendAnimals({}).empty());
}

// Scenery must not hide the athletes from the camera, or stand in their way.
TEST_F(GameMapsTest, SceneryKeepsOffTheTracks) {
  // A vertex may reach 0.4 into the track's edge, so it must be more than 12 / 2 - 0.4 = 5.6 from
  // the centre. Parts above a height of 6 may hang over the athletes.
  constexpr float Width = 12, Grazed = 0.4f, Height = 6;
  for (const race::MapData& map : net::BootConfigManager::Map->MapData) {
    SCOPED_TRACE(map.MapId);
    MapLoader loader;
    loader.LoadMap(map, {});
    ASSERT_TRUE(WaitFor([&] { return loader.LoadComplete(); }));
    const VertexPath& path = loader.GetMapEntity()->PathEntity->pathCreator->GetPath();
    std::vector<engine::Vector3> track;
    // The samples begin before the start and go on after the finish, since athletes also stand and
    // run there. GetTrackPoint accepts such distances outside the path.
    for (float at = -10; at < path.GetLength() + 20; at += 2) {
      track.push_back(GetTrackPoint(path, at).position);
    }
    const engine::SceneObject& land = loader.GetMapEntity()->ModelEntity->GetObject();
    // The camera is assumed 9 behind the start, against the running direction.
    const engine::Vector3 camera =
        GetTrackPoint(path, 0).position -
        path.GetDirectionAtDistance(0, EndOfPathInstruction::Stop) * 9.0f;
    for (const char* arch : {"StartArch", "FinishArch"}) {
      const engine::SceneObject* stands = land.Find(arch);
      // A map may lack either arch, in which case there is nothing to measure.
      if (stands) EXPECT_GT(glm::distance(stands->GetTransform().GetPosition(), camera), 3) << arch;
    }
    for (const engine::MeshRenderer* piece : loader.GetMapEntity()
                                                 ->ModelEntity->GetObject()
                                                 .GetComponentsInChildren<engine::MeshRenderer>()) {
      const std::string& name = piece->GetName();
      // The track and the ground belong under the athletes, and parts of an engine::Model are left
      // out as well.
      if (name == "Track" || name == "Ground" || piece->GetComponentInParent<engine::Model>())
        continue;
      const engine::Bounds bounds = piece->GetBounds();
      // A cheap test before the vertices: a piece whose centre is farther away than its own
      // horizontal radius plus half the track can't touch the track at this point. With extents of
      // 3 and 4 the limit is 5 + 6 = 11.
      const float reach = std::hypot(bounds.extent.x, bounds.extent.z) + Width / 2;
      for (const engine::Vector3& point : track) {
        const engine::Vector3 way = bounds.center - point;
        if (std::hypot(way.x, way.z) > reach) continue;
        for (const engine::Vertex& vertex : piece->mesh->GetData().vertices) {
          const engine::Vector3 corner = piece->GetTransform().ToWorld(vertex.position) - point;
          if (corner.y > Height) continue;
          ASSERT_GT(std::hypot(corner.x, corner.z), Width / 2 - Grazed) << name;
        }
      }
    }
    loader.UnloadMap();
  }
}

}  // namespace
}  // namespace racer::race
