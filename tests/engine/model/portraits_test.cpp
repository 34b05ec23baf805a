/*
 * Draws portraits into icons, reads the screen back and checks the colors, then loads far more
 * portraits than can be kept and checks which survive. The icon tests compare sums of pixels
 * rather than stored pictures, so they detect that something differs, not what it looks like. An
 * icon needs a frame to run before its missing portrait is drawn, and another before the result is
 * on the screen. The last test uses no icons and asks for the sprites directly.
 */
#include "engine/model/portraits.h"

#include "engine/data/assets.h"
#include "engine/text/icon.h"
#include "engine/ui/canvas_test.h"

namespace racer::engine {
namespace {

class PortraitsTest : public CanvasTest {
 protected:
  // The placed object comes with a Shape, which is destroyed so that only the icon adds to the
  // colors.
  Icon& AddIcon(const std::string& name) {
    SceneObject& object = Place({0, 0, 400, 400}, "").GetObject();
    Destroy(object.GetComponent<Shape>());
    auto& icon = object.AddComponent<Icon>();
    icon.SetIcon(name);
    return icon;
  }

  // Returns the sum of all colors on the screen.
  static std::array<int, 3> GetColors() {
    const Picture screen = ReadScreen();
    std::array<int, 3> sum{};
    for (std::size_t i = 0; i < screen.pixels.size(); ++i) {
      // The pixels have four bytes each, and the fourth is skipped: index 7 gives 7 % 4 = 3 and is
      // left out, index 8 counts for the first color again.
      if (i % 4 < 3) sum[i % 4] += screen.pixels[i];
    }
    return sum;
  }

  std::array<int, 3> Show(const std::string& name) {
    SceneObject& object = AddIcon(name).GetObject();
    RunFrames(1);
    DrawMissingPortraits();
    RunFrames(1);
    const auto colors = GetColors();
    // Without this, the next call would add its colors to those of this icon.
    Destroy(&object);
    return colors;
  }
};

TEST_F(PortraitsTest, ShowsTheSkinAndTheClothes) {
  // The parts after the species may be left empty: two slashes in a row give clothes without
  // choosing a skin.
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
      // A blank screen holds only the extremes 0 and 255, so one value between them proves that
      // something was drawn.
      return std::ranges::any_of(pixels, [](int value) { return value > 0 && value < 255; });
    })) << name;
    Destroy(&object);
  }
}

// A player scrolls quickly through a long list of athletes, whose rows are reused.
TEST_F(PortraitsTest, RowsThatWereScrolledAwayDelayNoOthers) {
  Show("portrait/RedPanda");  // builds the meshes of the species
  std::vector<Icon*> rows(10);
  for (Icon*& row : rows) row = &AddIcon("");
  for (int athlete = 0; athlete < 100; ++athlete) {
    rows[athlete % 10]->SetIcon(fmt::format("portrait/RedPanda/{}", athlete));
    // A frame runs only after ten new names, so 100 portraits are requested within 10 frames and
    // each is replaced one frame later.
    if (athlete % 10 == 9) RunFrames(1);
  }
  // One row keeps a portrait that was not requested before. Three frames must be enough for it,
  // despite the 99 requests before it that have lost their row.
  for (Icon* row : rows) row->SetIcon(row == rows[0] ? "portrait/RedPanda/100" : "");
  RunFrames(3);
  const std::array<int, 3> nothing{};
  EXPECT_NE(GetColors(), nothing);
}

using PortraitPagesTest = test::EngineTest;

TEST_F(PortraitPagesTest, NewPortraitsReplaceTheOldestThatNothingShows) {
  // This reference is held during the 1000 requests below, which must not push its sprite out.
  const Ref<Sprite> shown = FindAsset<Sprite>("portrait/Vivi");
  const auto getName = [](int number) { return fmt::format("portrait/Vivi/{}", number); };
  std::set<const Texture*> pages;
  for (int i = 0; i < 1000; ++i) {
    const auto* sprite = FindAsset<Sprite>(getName(i));
    ASSERT_TRUE(sprite);
    pages.insert(sprite->GetTexture().Get());
  }
  // Many portraits share one texture: 1000 names may use 8 at most.
  EXPECT_LE(pages.size(), 8u);
  EXPECT_TRUE(shown);
  EXPECT_FALSE(HasLoaded<Sprite>(getName(0)));
  // The newest 200 must still be loaded, while number 0 has made room.
  for (int i = 800; i < 1000; ++i) EXPECT_TRUE(HasLoaded<Sprite>(getName(i))) << i;
}

}  // namespace
}  // namespace racer::engine
