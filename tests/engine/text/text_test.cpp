/*
 * Draws texts on an offscreen screen of 270 by 480 pixels and reads the picture back to see where
 * they landed. White letters on a black background let FindLight measure the drawn area, which the
 * tests compare with alignment, hidden characters, links and distance. Other tests need no pixels
 * and ask for line counts, preferred sizes and the sizes of backgrounds. Changes to a text reach
 * the picture with the next frame, which FindLight runs by itself.
 */
#include "engine/text/text.h"

#include "engine/data/templates.h"
#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/scene/copy.h"
#include "engine/text/sprite_text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout_groups.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

class TextTest : public test::EngineTest {
 protected:
  TextTest() : EngineTest(MakeOffscreenHost({270, 480})) {
    eye = &SceneObject::Create("eye").AddComponent<Camera>();
    // Canvas texts are drawn with this camera; the test of world texts switches it to perspective.
    eye->isOrthographic = true;
    eye->background = {0, 0, 0, 1};
    canvas = &SceneObject::CreateRect("canvas");
    canvas->AddComponent<Canvas>();
  }

  // Places the text on the canvas of the fixture. The white face matters, as FindLight looks for
  // bright pixels.
  Text& Add(const char* place, std::string_view words, const char* face = "white") {
    SceneObject& object = SceneObject::CreateRect("text", canvas.Get());
    object.GetRect()->Place(place);
    Text& text = object.AddComponent<Text>();
    text.SetFace(face);
    text.SetText(words);
    return text;
  }
  // Returns the area of the screen that is brighter than the background; empty if there is none.
  Rect FindLight() {
    RunFrames(1);
    const Picture screen = ReadScreen();
    // The corners start inside out, so that the first bright pixel sets both. High stays 0 if
    // there is none, because a found pixel raises it to at least 1.
    Vector2 low(1e6f), high(0);
    for (int y = 0; y < screen.height; ++y) {
      for (int x = 0; x < screen.width; ++x) {
        if (screen.At(x, y)[0] < 128) continue;
        low = glm::min(low, Vector2(x, y));
        // A pixel covers the range from x to x + 1, so the far corner lies one further; a single
        // bright pixel gives a size of 1.
        high = glm::max(high, Vector2(x + 1, y + 1));
      }
    }
    return high.x > 0 ? Rect{low.x, low.y, high.x - low.x, high.y - low.y} : Rect{};
  }

  Ref<Camera> eye;
  Ref<SceneObject> canvas;
};

TEST_F(TextTest, FollowsItsAlignment) {
  Text& text = Add("stretch", "HHH");
  text.SetStyle("hero");
  const struct {
    TextAlignment alignment;
    Vector2 side;  // -1 left or bottom, 1 right or top
  } cases[] = {{TextAlignment::TopLeft, {-1, 1}},     {TextAlignment::Top, {0, 1}},
               {TextAlignment::Right, {1, 0}},        {TextAlignment::Center, {0, 0}},
               {TextAlignment::BottomLeft, {-1, -1}}, {TextAlignment::BottomRight, {1, -1}}};
  for (const auto& [alignment, side] : cases) {
    text.SetAlignment(alignment);
    const Rect light = FindLight();
    // The room left around the letters decides how far they can move: light that is 100 wide
    // leaves 170, so Right shifts its centre by 85 and Center by 0.
    const Vector2 free = Vector2(270, 480) - Vector2(light.width, light.height);
    const Vector2 centre = light.Center() - Vector2(135, 240);
    EXPECT_NEAR(centre.x, side.x * free.x / 2, 4) << PrintText(side);
    EXPECT_NEAR(centre.y, side.y * free.y / 2, 12) << PrintText(side);
  }
}

TEST_F(TextTest, CanHideSomeCharacters) {
  Text& text = Add("stretch", "HHHH");
  text.SetStyle("hero");
  // The letters are alike, so the width of the light tells how many are drawn: half for two, a
  // quarter for one. The tolerance of a tenth covers the gaps between letters.
  const float all = FindLight().width;
  text.SetMaxVisibleCharacters(2);
  EXPECT_NEAR(FindLight().width, all / 2, all * 0.1f);
  // Hidden characters still count.
  EXPECT_EQ(text.GetCharacterCount(), 4);
  // Shows the four letters again, so that the next width depends on the alpha of the characters
  // alone.
  text.SetMaxVisibleCharacters(4);
  for (int i = 0; i < 3; ++i) text.SetCharacterAlpha(i, 0);
  EXPECT_NEAR(FindLight().width, all / 4, all * 0.1f);
  text.SetAlpha(0);
  EXPECT_EQ(FindLight().width, 0);
}

TEST_F(TextTest, CentersOneLineAndLeftAlignsSeveral) {
  Text& text = Add("center 400x300", "Short");
  text.SetWraps(true);
  // Chooses the alignment from the present number of lines, so it is called again after the text
  // has changed.
  text.AlignByLines();
  EXPECT_EQ(text.GetAlignment(), TextAlignment::Center);
  text.SetText("A text that needs more than one line in its box");
  text.AlignByLines();
  EXPECT_GT(text.GetLineCount(), 1);
  EXPECT_EQ(text.GetAlignment(), TextAlignment::Left);
}

TEST_F(TextTest, CountsLinesInSizeGivenByLayout) {
  Text& text = Add("center 900x300", "A text that needs more than one line in its box");
  text.SetWraps(true);
  SceneObject& group = SceneObject::CreateRect("group", canvas.Get());
  group.GetRect()->Place("center 400x300");
  group.AddComponent<VerticalLayout>().SetControlsWidth(true);
  // The text was 900 wide and now belongs to a group that makes it narrower. No frame runs before
  // the next call, so AlignByLines has to count with the width that the group will give; the old
  // width could yield one line and Center.
  text.GetObject().SetParent(&group);
  text.AlignByLines();
  EXPECT_EQ(text.GetAlignment(), TextAlignment::Left);
}

TEST_F(TextTest, FindsLinksAtTheirPosition) {
  Text& text = Add("stretch", "");
  text.SetStyle("hero");
  text.SetHasMarkup(true);
  text.SetText("HH<link=bubble://tip>HH</link>");
  const Rect light = FindLight();
  const float y = light.Center().y;
  // The link covers the last two of four equal letters, so three quarters of the width hits it and
  // one quarter does not. The third point is above the line.
  const std::string* link = text.FindLinkOnScreen({light.x + light.width * 0.75f, y});
  ASSERT_TRUE(link);
  EXPECT_EQ(*link, "bubble://tip");
  EXPECT_FALSE(text.FindLinkOnScreen({light.x + light.width * 0.25f, y}));
  EXPECT_FALSE(text.FindLinkOnScreen({light.x + light.width * 0.75f, y + light.height * 2}));
}

TEST_F(TextTest, PrefersTheSizeOfItsText) {
  Text& text = Add("center 300x50", "Each athlete runs until the line");
  text.SetWraps(true);
  // The preferred width is that of the unbroken text, so it may exceed the 300 of the box, while
  // the preferred height counts the lines that the 300 leads to.
  EXPECT_GT(GetPreferredWidth(text.GetRect()), 300);
  const float lines = GetPreferredHeight(text.GetRect()) / (text.GetSize() * text.GetLineHeight());
  EXPECT_NEAR(lines, 2, 0.01f);
}

TEST_F(TextTest, EmptyTextDrawsNothing) {
  // Wide margins squeeze the box, and the frame must still run and light no pixel; FindLight then
  // returns the empty area.
  Add("stretch 600,0,600,0", "");
  EXPECT_EQ(FindLight().width, 0);
}

TEST_F(TextTest, WorldTextShrinksWithDistance) {
  Destroy(canvas);
  eye->isOrthographic = false;
  SceneObject& object = SceneObject::Create("name");
  object.GetTransform().SetPosition({0, 0, 5});
  WorldText& name = object.AddComponent<WorldText>();
  name.SetStyle("hero");
  name.SetFace("white");
  name.SetText("HHH");
  const Rect near = FindLight();
  EXPECT_NEAR(near.Center().x, 135, 3);
  // At twice the distance a perspective camera shows half the width; at -5 the text is behind the
  // camera and must vanish.
  object.GetTransform().SetPosition({0, 0, 10});
  EXPECT_NEAR(FindLight().width, near.width / 2, 4);
  object.GetTransform().SetPosition({0, 0, -5});
  EXPECT_EQ(FindLight().width, 0);
}

TEST_F(TextTest, BackgroundsFitTheirWorldTexts) {
  std::vector<std::string> problems;
  SceneObject* made = ReadTemplate(R"(
      <Object name="plate">
        <SpriteText>
          <rendererFitters><item Renderer="ground" WidthPadding="0.4"/></rendererFitters>
          <scaleFitters><item Transform="bar" ScaleXRate="3"/></scaleFitters>
        </SpriteText>
        <Object name="label" scale="0.5"><WorldText width="5"/></Object>
        <Object name="ground" scale="2"><SpriteRenderer sprite="chip" fit="Sliced"/></Object>
        <Object name="bar" scale="1,7,7"/>
      </Object>)",
                                   "plate", problems);
  EXPECT_EQ(problems, std::vector<std::string>());
  SceneObject& plate = Instantiate(*made);
  Destroy(made);
  plate.GetComponent<SpriteText>()->SetText("Bruno");
  const float width = plate.GetComponentInChildren<WorldText>()->GetWidthOf("Bruno");
  // Rules out a width of 0, with which the sizes below could match without a fitted text.
  EXPECT_GT(width, 0.5f);
  // The label has a scale of 0.5 and the ground one of 2, so a width measured in the label counts
  // a quarter in the ground. The padding is added after that, in units of the ground.
  EXPECT_FLOAT_EQ(plate.GetComponentInChildren<SpriteRenderer>()->size.x, width / 4 + 0.4f);
  // The bar takes the width as the label measures it, times its rate of 3, and keeps its own y and
  // z.
  EXPECT_EQ(plate.Find("bar")->GetTransform().GetLocalScale(), Vector3(width * 3, 7, 7));

  // A text that is too long shrinks instead.
  plate.GetComponent<SpriteText>()->SetText(std::string(60, 'W'));
  // The width is capped at the 5 of the label, which gives 1.25 + 0.4 = 1.65.
  EXPECT_FLOAT_EQ(plate.GetComponentInChildren<SpriteRenderer>()->size.x, 5.0f / 4 + 0.4f);
}

}  // namespace
}  // namespace racer::engine
