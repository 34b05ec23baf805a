#include "race/stage/game_maps.h"

#include "economy/resources/currency_manager.h"
#include "support/player_test.h"

namespace racer::race {
namespace {

class GameMapsTest : public test::PlayerTest {};

TEST_F(GameMapsTest, RecommendsAnimalsThatThePlayerHasReached) {
  auto* const maps = core::Context::FindService<GameMaps>();
  EXPECT_EQ(maps->GetMapData(101)->ScenesType, MapThemeType::Farm);
  EXPECT_FALSE(maps->GetMapData(7));

  // 102 comes with 4500 trophies and 1502 with 2400; nobody knows 9.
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

}  // namespace
}  // namespace racer::race
