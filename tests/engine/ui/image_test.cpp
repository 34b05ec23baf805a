/*
 * Checks how images draw and fill a small sprite, how touches pass through its clear pixels, and
 * how world views show 3D objects inside a canvas. The image tests stretch the 8 x 8 sprite over a
 * known area, so that a point on the canvas can be traced back to a sprite pixel. The world view
 * tests put an unlit square in front of the eye and look for its color in the window. Both kinds
 * build on the canvas fixture and its Look, which runs a frame before it reads a pixel.
 */
#include "engine/ui/image.h"

#include "engine/render/mesh_renderer.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/canvas_test.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/world_view.h"

namespace racer::engine {
namespace {

class ImageTest : public CanvasTest {
 protected:
  // 8 x 8 pixels: a red frame of 2 pixels around a green center, with a clear upper left corner.
  Sprite& MakeSprite() {
    // Rows are listed from the bottom up, which is why y > 5 marks the upper corner. The four
    // parts are red, green, blue and alpha, so a clear pixel is still red but has alpha 0.
    std::vector<std::byte> pixels;
    for (int y = 0; y < 8; ++y) {
      for (int x = 0; x < 8; ++x) {
        const bool isFrame = std::min({x, y, 7 - x, 7 - y}) < 2, isClear = x < 2 && y > 5;
        for (const int part : {isFrame ? 255 : 0, isFrame ? 0 : 255, 0, isClear ? 0 : 255}) {
          pixels.push_back(static_cast<std::byte>(part));
        }
      }
    }
    Texture& texture = Texture::Create(8, 8, PixelFormat::Rgba8, pixels, TextureFilter::Nearest);
    sprite = new Sprite(&texture, {0, 0, 8, 8}, {0.5f, 0.5f}, 100, {2, 2, 2, 2});
    return *sprite;
  }
  // Runs before the destructors of the base fixtures. Just one sprite is remembered, so a test
  // should make no more than one.
  ~ImageTest() override { Destroy(sprite); }

  Image& PlaceImage(Rect place) {
    SceneObject& object = Place(place, "").GetObject();
    // The shape served to place the object. Without it, the image alone draws here.
    Destroy(object.GetComponent<Shape>());
    Image& image = object.AddComponent<Image>();
    image.SetSprite(&MakeSprite());
    return image;
  }

  // Creates a square that is 2 m wide and faces the negative z axis.
  static Transform& MakeSquare(const Color& color) {
    MeshData data;
    data.parts.push_back({0, 1, 2, 0, 2, 3});
    for (const Vector2& corner : {Vector2(-1, -1), Vector2(-1, 1), Vector2(1, 1), Vector2(1, -1)}) {
      data.vertices.push_back({.position = {corner, 0}, .normal = {0, 0, -1}});
    }
    MeshRenderer& square = SceneObject::Create("square").AddComponent<MeshRenderer>();
    square.mesh = &Mesh::Create(data);
    // Unlit, so the pixels have exactly the given color and can be compared as text.
    square.materials = {&Material::Create({.color = color, .isLit = false})};
    return square.GetTransform();
  }

  // Creates a window with such a square below it, which is scaled by `measure`.
  SceneObject& MakeWindow(float left, const Color& color, float measure) {
    SceneObject& window =
        SceneObject::CreateRect("window", &Place({left, 0, 400, 400}, "").GetObject());
    window.GetRect()->Place("stretch");
    SceneObject& ground = SceneObject::Create("ground", &window);
    ground.GetTransform().SetLocalScale(measure);
    ground.GetTransform().SetPosition({0, 0, 0});
    Transform& square = MakeSquare(color);
    // The square keeps its local transform and thus takes on the scale of the ground.
    square.GetObject().SetParent(&ground, false);
    WorldView& view = window.AddComponent<WorldView>();
    view.subject = &square;
    view.eye = {0, 0, -10};
    view.target = {0, 0, 0};
    return window;
  }

  Ref<Sprite> sprite;
};

TEST_F(ImageTest, ShowsItsSpriteInEachKind) {
  const std::string red = "#FF0000", green = "#00FF00", black = "#000000";
  Image& image = PlaceImage({0, 0, 400, 800});
  // Eight sprite pixels fill 800 units, so the frame of 2 pixels is 200 units high and ends
  // between y 190 and 210.
  EXPECT_EQ(Look({200, 190}), red);  // the frame takes a quarter of the height
  EXPECT_EQ(Look({200, 210}), green);
  EXPECT_EQ(Look({10, 10}), black);

  // The frame is no longer stretched with the image and has already ended 5 units below the top.
  image.SetKind(ImageKind::Sliced);
  EXPECT_EQ(Look({200, 1}), red);
  EXPECT_EQ(Look({200, 5}), green);

  image.SetKind(ImageKind::Simple);
  // The square sprite shrinks to 400 x 400 in the middle of the area, from y 200 to 600. So y 150
  // is empty and y 210 is in the frame.
  image.SetKeepsAspect(true);
  EXPECT_EQ(Look({200, 150}), black);
  EXPECT_EQ(Look({200, 210}), red);
  image.SetKeepsAspect(false);

  image.SetKind(ImageKind::Tiled);
  image.SetNativeSize();
  // The colors fit tiles of 8 units that start at the bottom. The point at y 16 is 4 units above
  // it, in the center of a tile, and y 11 is 9 units above it, in the frame of the second tile.
  image.GetRect().SetSize({24, 20});
  EXPECT_EQ(Look({12, 16}), green);
  EXPECT_EQ(Look({12, 11}), red);
  EXPECT_EQ(Look({12, 21}), black);

  // If the texture is gone, only the color is drawn.
  Destroy(image.GetSprite()->GetTexture());
  EXPECT_EQ(Look({12, 11}), "#FFFFFF");
}

TEST_F(ImageTest, CanBeFilledPartly) {
  struct Case {
    FillDirection way;
    bool isBackward;
    float amount;
    Vector2 shown, hidden;
  };
  Image& image = PlaceImage({0, 0, 400, 400});
  image.SetKind(ImageKind::Filled);
  for (const bool hasSprite : {true, false}) {
    if (!hasSprite) image.SetSprite(nullptr);
    // The image is 400 wide, so an amount of 0.25 shows 100 units and the points lie 10 units on
    // either side of that border. Vertical filling starts at the bottom. In the first radial case
    // the border is the horizontal line through the center at y 200.
    for (const Case& c : {Case{FillDirection::Horizontal, false, 0.25f, {90, 200}, {110, 200}},
                          Case{FillDirection::Horizontal, true, 0.25f, {310, 200}, {290, 200}},
                          Case{FillDirection::Vertical, false, 0.25f, {200, 310}, {200, 290}},
                          Case{FillDirection::Radial, false, 0.25f, {390, 190}, {390, 210}},
                          Case{FillDirection::Radial, true, 0.6f, {190, 390}, {390, 190}}}) {
      image.SetFillDirection(c.way);
      image.SetFillsBackward(c.isBackward);
      image.SetFillAmount(c.amount);
      // Compares with black only, since the visible color depends on the sprite pixel or, without
      // a sprite, on the image.
      EXPECT_NE(Look(c.shown), "#000000") << c.shown.x << " " << c.shown.y;
      EXPECT_EQ(Look(c.hidden), "#000000") << c.hidden.x << " " << c.hidden.y;
    }
  }
}

TEST_F(ImageTest, TransparentPixelsLetTouchesThrough) {
  Image& image = PlaceImage({0, 0, 400, 400});
  // Screen points count pixels from the bottom, two units each. So `clear` is (40, 40) on the
  // canvas, inside the clear corner of 100 x 100 units, and `opaque` is (40, 360) in the lower
  // frame.
  const Vector2 clear(20, 940), opaque(20, 780);  // on the screen
  EXPECT_TRUE(FindUppermostTouched(clear));
  image.SetHitThreshold(0.5f);
  EXPECT_FALSE(FindUppermostTouched(clear));
  EXPECT_TRUE(FindUppermostTouched(opaque));
}

TEST_F(ImageTest, WorldViewsFollowInTheSameFrame) {
  Transform& model = MakeSquare({0, 0, 1, 1});
  // Far from the origin, yet expected in the middle of the window: the eye and the target are
  // relative to the subject.
  model.SetPosition({500, 0, 0});

  Place({0, 0, 400, 400}, "#FF0000");
  SceneObject& object = SceneObject::CreateRect("window", &Place({0, 0, 400, 400}, "").GetObject());
  object.GetRect()->Place("stretch");
  WorldView& window = object.AddComponent<WorldView>();
  window.subject = &model;
  window.eye = {0, 0, -10};
  window.target = {0, 0, 0};
  EXPECT_EQ(Look({200, 200}), "#0000FF");
  EXPECT_EQ(Look({20, 20}), "#FF0000");
  window.SetAlpha(0.4f);
  // Blue has 0.4 * 255 = 102, or 66 in hexadecimal, and the red behind it keeps 153, or 99.
  EXPECT_EQ(Look({200, 200}), "#990066");
}

// A window of 400 units shows 5.4 m, so the square of 2 m reaches 74 units from the center,
// between 65 and 85. The scales 50 and 200 must make no difference.
TEST_F(ImageTest, EachWorldViewShowsItsObjectsToScale) {
  MakeWindow(0, {1, 0, 0, 1}, 50);
  MakeWindow(400, {0, 0, 1, 1}, 200);
  EXPECT_EQ(Look({200, 200}), "#FF0000");
  EXPECT_EQ(Look({600, 200}), "#0000FF");
  for (const float left : {0.0f, 400.0f}) {
    EXPECT_NE(Look({left + 200 + 65, 200}), "#000000") << "the square is 2 m wide, the view 5.4 m";
    EXPECT_EQ(Look({left + 200 + 85, 200}), "#000000");
  }
}

// Both grounds are at the world origin, so the squares overlap there. If the hidden one, four
// times as large, were drawn too, it would also cover the point 85 units from the center.
TEST_F(ImageTest, HiddenWorldViewDoesNotAppearInAnother) {
  SceneObject& large = MakeWindow(0, {1, 0, 0, 1}, 200);
  EXPECT_EQ(Look({200, 200}), "#FF0000");
  large.SetActive(false);
  MakeWindow(400, {0, 0, 1, 1}, 50);
  EXPECT_EQ(Look({600, 200}), "#0000FF");
  // Made transparent before it is activated again, so no frame shows the large window in between.
  large.GetParent()->AddComponent<CanvasGroup>().SetAlpha(0);
  large.SetActive(true);
  EXPECT_EQ(Look({600, 200}), "#0000FF");
  EXPECT_EQ(Look({600 + 85, 200}), "#000000");
}

}  // namespace
}  // namespace racer::engine
