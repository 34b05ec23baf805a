#include "engine/text/icon.h"

#include <boost/json.hpp>

#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/data/files.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

using IconTest = test::EngineTest;

TEST_F(IconTest, EveryIconNameHasAnImage) {
  const struct {
    const char* name;
    const char* text;
  } cases[] = {{"icon_item_201", "🪙"},
               {"icon_item_201_large", "🪙"},
               {"avatar_animal_102_3", "🦁"},
               {"coins", "🪙"},
               {"marmot", "🐿"},
               {"skill/12", "⚡"},
               {"icon_grade_SS", "SS"}};
  for (const auto& [name, text] : cases) {
    const IconLook* look = FindIconLook(name);
    // Stops here on a missing look, because the next line dereferences it.
    ASSERT_TRUE(look) << name;
    EXPECT_EQ(look->text, text) << name;
    EXPECT_TRUE(FindAsset<Sprite>(name)) << name;
  }
  // Two names share one picture, so both lookups must return the same sprite.
  EXPECT_EQ(FindAsset<Sprite>("coins"), FindAsset<Sprite>("icon_item_201"));  // one portrait
  EXPECT_FALSE(FindIconLook("icon_item_99999"));
  EXPECT_FALSE(FindAsset<Sprite>("../secret"));
  const auto table = boost::json::parse(*ReadFile(*FindAssetFile("icons.json")));
  for (const auto& [name, look] : table.at("assets").as_object()) {
    EXPECT_TRUE(FindAsset<Sprite>(name)) << name;
  }
}

}  // namespace
}  // namespace racer::engine
