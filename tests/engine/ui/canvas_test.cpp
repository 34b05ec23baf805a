/*
 * Draws shapes, masks, text and nested canvases off screen and checks the colors that result, then
 * the conversion of screen points and the size of a canvas. The color tests change something and
 * call Look, which runs one frame and reads back one pixel, so a change has a single frame to
 * become visible. The comparison of the two drawing ways reads whole pictures instead. The size
 * tests at the end start an engine of their own and need neither a camera nor a frame.
 */
#include "engine/ui/canvas_test.h"

#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic_shader.h"
#include "engine/ui/mask.h"
#include "engine/ui/screen_points.h"

namespace racer::engine {
namespace {

// The panel covers y 100 to 500. The points go down its middle, from the edge at 103 to the shadow
// at 510, which is already outside the panel.
TEST_F(CanvasTest, SurfacesHaveEdgeLipFaceAndShadow) {
  Place({0, 0, 1080, 1920}, "white");
  Shape& panel = Place({100, 100, 800, 400}, "");
  panel.SetStyle("panel");
  // Adds up the differences of the three channels. The limit of 0.02 is about five steps of 1/255
  // in total, which leaves room for the rounding to 8 bits in Look.
  const auto near = [](const std::string& seen, Color wanted) {
    Color color;
    ParseText(seen, color);
    return std::abs(color.r - wanted.r) + std::abs(color.g - wanted.g) +
               std::abs(color.b - wanted.b) <
           0.02f;
  };
  const StyleGuide& guide = StyleGuide::Get();
  EXPECT_EQ(Look({500, 103}), "#FFFFFF");                             // edge
  EXPECT_TRUE(near(Look({500, 110}), *guide.FindColor("cream")));     // top of the face
  EXPECT_TRUE(near(Look({500, 474}), *guide.FindColor("creamLow")));  // its bottom
  EXPECT_TRUE(near(Look({500, 485}), *guide.FindColor("sand")));      // lip
  // These strings have a fixed length and start with the red digits, so "less than" here means
  // that red is below FA.
  EXPECT_LT(Look({103, 103}), "#FA0000");                             // round corner
  EXPECT_LT(Look({500, 510}), "#E00000");                             // shadow below
  EXPECT_EQ(panel.FindTemplateError(), "");
  panel.SetStyle("panel grasss");
  EXPECT_EQ(panel.FindTemplateError(), "no style \"grasss\"");
}

// Both squares cover 100 to 200 on each axis, so `point` lies in both and shows the sibling that
// is drawn last.
TEST_F(CanvasTest, ChangesShowInNextFrame) {
  const std::string red = "#FF0000", green = "#00FF00", blue = "#0000FF", black = "#000000";
  const Vector2 point(150, 150), aside(350, 150);
  Shape& low = Place({100, 100, 100, 100}, red);
  Shape& high = Place({100, 100, 100, 100}, green);
  EXPECT_EQ(Look(point), green);
  high.GetObject().SetSiblingIndex(0);
  EXPECT_EQ(Look(point), red);
  low.GetRect().SetAnchoredX(300);
  EXPECT_EQ(Look(point), green);
  EXPECT_EQ(Look(aside), red);
  low.SetFill(blue);
  EXPECT_EQ(Look(aside), blue);
  // The pivot is at the left, so the square now ends at x 320 and no longer reaches `aside` at
  // 350.
  low.GetRect().SetWidth(20);
  EXPECT_EQ(Look(aside), black);
  // Writes a field of the material directly, without a setter of the shape, and must be noticed
  // all the same.
  high.GetOwnMaterial().whiteness = 1;
  EXPECT_EQ(Look(point), "#FFFFFF");
  high.SetMaterial(nullptr);
  EXPECT_EQ(Look(point), green);
  high.GetObject().SetActive(false);
  EXPECT_EQ(Look(point), black);
  // Active again before it is destroyed, so that the black pixel below comes from the destruction
  // and not from the hiding.
  high.GetObject().SetActive(true);
  Destroy(&high);
  EXPECT_EQ(Look(point), black);
}

TEST_F(CanvasTest, ChangesWhileHiddenShowLater) {
  const std::string red = "#FF0000", blue = "#0000FF", black = "#000000";
  const Vector2 point(150, 150), aside(250, 150);
  Shape& shape = Place({100, 100, 100, 100}, red);
  CanvasGroup& group = canvas->AddComponent<CanvasGroup>();
  const std::pair<std::function<void()>, std::function<void()>> ways[] = {
      {[&] { group.SetAlpha(0); }, [&] { group.SetAlpha(1); }},
      {[&] {
         shape.GetRect().SetLocalScale({0, 0, 1});
       },
       [&] { shape.GetRect().SetLocalScale(Vector3(1)); }}};
  // At width 100 the shape ends at x 200, short of `aside` at 250. At width 200 it covers that
  // point. The size and the color are both changed while hidden, and neither change may show early
  // or get lost.
  for (const auto& [hide, show] : ways) {
    shape.GetRect().SetWidth(100);
    EXPECT_EQ(Look(aside), black);
    hide();
    EXPECT_EQ(Look(point), black);
    shape.GetRect().SetWidth(200);
    EXPECT_EQ(Look(aside), black);
    show();
    EXPECT_EQ(Look(aside), red);
    hide();
    shape.SetFill(blue);
    EXPECT_EQ(Look(point), black);
    show();
    EXPECT_EQ(Look(point), blue);
    // The next way of hiding expects a red shape again.
    shape.SetFill(red);
  }
}

TEST_F(CanvasTest, GroupsAndMasksAffectInnerCanvases) {
  Shape& window = Place({100, 100, 200, 200}, "#000000");
  Mask& mask = window.GetObject().AddComponent<Mask>();
  // Measured from the corner of the window, so the square covers 0 to 600 on the canvas and sticks
  // out of the window on all sides.
  Shape& inner = Place({-100, -100, 600, 600}, "#FF0000", &window.GetObject());
  CanvasGroup& group = canvas->AddComponent<CanvasGroup>();
  for (const bool isCanvas : {false, true}) {
    // In the second pass the inner square is a canvas with its own order. The mask and the group
    // above it must still apply, with the same colors as before.
    if (isCanvas) inner.GetObject().AddComponent<Canvas>().SetOverridesOrder(true);
    mask.radius = 0;
    group.SetAlpha(1);
    EXPECT_EQ(Look({104, 104}), "#FF0000");
    EXPECT_EQ(Look({320, 200}), "#000000");
    // Half the width of the window, which leaves a circle around (200, 200). The point (104, 104)
    // is about 136 units from that center and is cut off.
    mask.radius = 100;
    EXPECT_EQ(Look({104, 104}), "#000000");
    EXPECT_EQ(Look({200, 200}), "#FF0000");
    // Red over black becomes 0.6 * 255 = 153, which is 99 in hexadecimal.
    group.SetAlpha(0.6f);
    EXPECT_EQ(Look({200, 200}), "#990000");
    group.SetAlpha(0);
    EXPECT_EQ(Look({200, 200}), "#000000");
  }
}

// While neither order has been set, the canvas that was made later is on top. After that, the
// higher order wins.
TEST_F(CanvasTest, CanvasesAreDrawnByTheirOrder) {
  Place({0, 0, 200, 200}, "#FF0000");
  SceneObject& later = MakeCanvas("later");
  Place({0, 0, 200, 200}, "#00FF00", &later);
  EXPECT_EQ(Look({50, 50}), "#00FF00");
  canvas->GetComponent<Canvas>()->SetOrder(1);
  EXPECT_EQ(Look({50, 50}), "#FF0000");
  later.GetComponent<Canvas>()->SetOrder(32766);
  EXPECT_EQ(Look({50, 50}), "#00FF00");
}

// With a graphics card, all kinds of graphics are drawn together. Without a graphics card, each
// kind is drawn separately. Both must look the same.
TEST_F(CanvasTest, DrawingKindsSeparatelyLooksTheSame) {
  Place({0, 0, 1080, 1920}, "day");
  Shape& panel = Place({100, 100, 800, 600}, "");
  panel.SetStyle("panel");
  panel.GetObject().AddComponent<Mask>().radius = 200;
  // Sticks out of the panel by 50 units at the left and 100 at the bottom, so the mask has to cut
  // it in both ways of drawing.
  Shape& ring = Place({-50, 300, 700, 500}, "", &panel.GetObject());
  ring.SetEdge("berry");
  ring.SetBorder(20);
  ring.SetRadius(999);
  Text& text = SceneObject::CreateRect("text", &panel.GetObject()).AddComponent<Text>();
  text.GetRect().Place("stretch");
  text.SetStyle("banner");
  text.SetFace("grass");
  text.SetText("Go 🦊");
  const bool isApart = GraphicShader::DrawsKindsSeparately();
  std::array<Picture, 2> pictures;
  for (const bool way : {false, true}) {
    GraphicShader::SetDrawsKindsSeparately(way);
    // Changes the text after the switch and then restores it, so both pictures show the same
    // string.
    text.SetText(text.GetText() + "!");
    text.SetText("Go 🦊");
    Run(0);
    pictures[way] = ReadScreen();
  }
  // The setting is static and outlives this test, so the former value is put back.
  GraphicShader::SetDrawsKindsSeparately(isApart);
  int largest = 0;
  for (std::size_t i = 0; i < pictures[0].pixels.size(); ++i) {
    largest = std::max(largest, std::abs(pictures[0].pixels[i] - pictures[1].pixels[i]));
  }
  EXPECT_LE(largest, 2);
}

TEST_F(CanvasTest, ConvertsScreenPointsOfRotatedElements) {
  Camera* camera = canvas->GetComponent<Canvas>()->GetCamera();
  // With the pivot in the upper left corner, local points inside reach from x 0 to 400 and from y
  // -100 to 0. So (300, -20) is inside and (300, 20) lies just above the top edge, even after
  // turning and scaling.
  RectTransform& rect = Place({200, 300, 400, 100}, "white").GetRect();
  rect.SetLocalEuler({0, 40, 30});
  rect.SetLocalScale({0.5f, 2, 1});
  const Vector2 point(300, -20), screen = LocalToScreen(rect, camera, point);
  const std::optional<Vector2> found = ScreenToLocal(rect, camera, screen);
  ASSERT_TRUE(found);
  EXPECT_NEAR(found->x, point.x, 0.1f);
  EXPECT_NEAR(found->y, point.y, 0.1f);
  EXPECT_TRUE(IsOnScreenPoint(rect, camera, screen));
  EXPECT_FALSE(IsOnScreenPoint(rect, camera, LocalToScreen(rect, camera, {300, 20})));
}

// The parameters are the screen size in pixels and the expected canvas size.
class CanvasSizeTest : public testing::TestWithParam<std::pair<Vector2, Vector2>> {};

// Runs no frame, so the canvas must have its size as soon as the component is added.
TEST_P(CanvasSizeTest, FollowsTheScreen) {
  Engine engine(MakeNullHost(GetParam().first));
  SceneObject& object = SceneObject::CreateRect("canvas");
  object.AddComponent<Canvas>();
  EXPECT_EQ(object.GetRect()->GetSize(), GetParam().second);
}

// The smaller ratio of screen to 1080 x 1920 sets the scale, so the canvas never gets smaller than
// that. For 1536 x 2048 the ratios are 1.42 and 1.07, and dividing by the latter gives 1440 x
// 1920.
INSTANTIATE_TEST_SUITE_P(Screens, CanvasSizeTest,
                         testing::Values(std::pair(Vector2(1080, 1920), Vector2(1080, 1920)),
                                         std::pair(Vector2(1080, 2400), Vector2(1080, 2400)),
                                         std::pair(Vector2(540, 1200), Vector2(1080, 2400)),
                                         std::pair(Vector2(1536, 2048), Vector2(1440, 1920))));

}  // namespace
}  // namespace racer::engine
