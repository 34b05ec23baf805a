#include "engine/model/portraits.h"

#include "engine/data/assets.h"
#include "engine/text/icon.h"
#include "engine/ui/canvas_test.h"

namespace racer::engine {
namespace {

class PortraitsTest : public CanvasTest {
 protected:
  // Returns the sum of all colors in the icon's area of the screen.
  std::array<int, 3> Show(const std::string& name) {
    SceneObject& object = Place({0, 0, 400, 400}, "").GetObject();
    Destroy(object.GetComponent<Shape>());
    object.AddComponent<Icon>().SetIcon(name);
    RunFrames(1);
    DrawMissingPortraits();
    RunFrames(1);
    const Picture screen = ReadScreen();
    std::array<int, 3> sum{};
    for (std::size_t i = 0; i < screen.pixels.size(); ++i) {
      if (i % 4 < 3) sum[i % 4] += screen.pixels[i];
    }
    Destroy(&object);
    return sum;
  }
};

TEST_F(PortraitsTest, ShowsTheSkinAndTheClothes) {
  const auto plain = Show("portrait/RedPanda"), golden = Show("portrait/RedPanda/8020232"),
             capped = Show("portrait/RedPanda//HatCap"), nothing = Show("portrait/Nobody");
  EXPECT_NE(plain, nothing);
  EXPECT_NE(plain, golden);
  EXPECT_NE(plain, capped);
  EXPECT_EQ(plain, Show("avatar_animal_802"));
}

TEST_F(PortraitsTest, AppearWithinSomeFrames) {
  for (const char* name : {"portrait/Vivi", "portrait/Sofa", "portrait/Vivi//HatCap"}) {
    SceneObject& object = Place({0, 0, 400, 400}, "").GetObject();
    Destroy(object.GetComponent<Shape>());
    object.AddComponent<Icon>().SetIcon(name);
    RunFrames(1);
    EXPECT_TRUE(WaitFor([] {
      const std::vector<std::uint8_t> pixels = ReadScreen().pixels;
      return std::ranges::any_of(pixels, [](int value) { return value > 0 && value < 255; });
    })) << name;
    Destroy(&object);
  }
}

using PortraitPagesTest = test::EngineTest;

TEST_F(PortraitPagesTest, ReplaceThePortraitsThatNothingShows) {
  const Ref<Sprite> shown = FindAsset<Sprite>("portrait/Vivi");
  std::set<const Texture*> pages;
  for (int i = 0; i < 1000; ++i) {
    const auto* sprite = FindAsset<Sprite>(fmt::format("portrait/Vivi/{}", i));
    ASSERT_TRUE(sprite);
    pages.insert(sprite->GetTexture().Get());
  }
  EXPECT_LE(pages.size(), 8u);
  EXPECT_TRUE(shown);
}

}  // namespace
}  // namespace racer::engine
