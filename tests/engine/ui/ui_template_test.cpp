/*
 * Reads a dialog from template text, makes a copy of it, and checks the result in the scene. It
 * covers the path from markup to components, from there to the sizes the layout computes, and
 * finally to the color on the screen.
 */
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "engine/ui/canvas_test.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_groups.h"

namespace racer::engine {
namespace {

// The template of a box with a row of buttons, as a designer writes it.
TEST_F(CanvasTest, DialogIsBuiltFromTemplate) {
  // Collects what the reader objects to. An empty list means that each element and attribute was
  // accepted.
  std::vector<std::string> problems;
  SceneObject* source = ReadTemplate(R"(
<Object name="Box" rect="stretch">
  <Canvas order="900"/><CanvasGroup blocksTouches="true"/>
  <Object name="back"><Image color="#00000000"/></Object>
  <Object name="panel" rect="center 800x400">
    <Shape style="panel"/>
    <Object name="buttons" rect="bottom-stretch 112 y=40">
      <HorizontalLayout spacing="20" padding="44,0,44,0" controlsWidth="true" expandsWidth="true"/>
      <Object name="safe" rect="center 100x112"><Shape style="buttonM paper"/></Object>
      <Object name="main" rect="center 100x112">
        <LayoutElement flexibleWidth="2"/><Shape style="buttonM grass"/>
        <Object name="fill"><Mask radius="36"/>
          <Object name="time"><Image color="#0000FF" kind="Filled" fillWay="Vertical" fillAmount="0.5"/></Object>
        </Object>
      </Object>
    </Object>
    <Object name="icon" rect="top 160x160 y=-30"><Image sprite="coins" keepsAspect="true"/></Object>
    <Object name="lines"><LaneLines step="60"/></Object>
  </Object>
</Object>)",
                                     "Box", problems);
  EXPECT_EQ(problems, std::vector<std::string>());
  ASSERT_TRUE(source);
  SceneObject& box = Instantiate(*source);
  // The layout has to run before the widths can be compared.
  Run(0);
  EXPECT_EQ(box.GetComponent<Canvas>()->GetOrder(), 900);
  EXPECT_TRUE(box.Find("icon")->GetComponent<Image>()->GetSprite());
  // 692 units are left. The buttons get a third and two thirds of them.
  EXPECT_NEAR(box.Find("safe")->GetRect()->GetWidth(), 230.67f, 0.01f);
  EXPECT_NEAR(box.Find("main")->GetRect()->GetWidth(), 461.33f, 0.01f);
  // On a canvas of 1080 x 1920 the buttons span heights 800 to 912. Counted from the top, 1105 is
  // height 815, in the lower half of `main`, which the vertical fill of 0.5 covers.
  EXPECT_EQ(Look({700, 1105}), "#0000FF");
  // The copy does not include the source object, so the source is destroyed separately.
  Destroy(source);
}

}  // namespace
}  // namespace racer::engine
