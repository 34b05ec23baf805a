/*
 * Checks how the interface adapts to the screen: canvas size, cameras, safe area, width limits,
 * layouts on a circle and the lookup of the interface camera. The tests build objects from short
 * XML templates with Make, set a screen size or attributes, and compare the resulting geometry
 * with numbers. Objects that exist before a change are checked after Run(0), which gives them a
 * chance to follow it.
 */
#include "core/kits/screen_kit.h"
#include "core/screen/camera_fit.h"
#include "core/screen/layout.h"
#include "core/screen/safe_area.h"
#include "core/screen/ui_camera.h"
#include "engine/data/templates.h"
#include "engine/host/resizable_host.h"
#include "engine/scene/copy.h"
#include "support/engine_test.h"

namespace racer::core {
namespace {

using engine::SceneObject;
using engine::Vector2;

class ScreenTest : public test::EngineTest {
 protected:
  // Reads the XML into a source object, copies that into the scene and destroys the source. A
  // problem in the XML, such as a misspelt attribute, fails the test here instead of showing up as
  // odd geometry later.
  static SceneObject& Make(const std::string& xml) {
    std::vector<std::string> problems;
    SceneObject* source = engine::ReadTemplate(xml, "test", problems);
    EXPECT_EQ(problems, std::vector<std::string>());
    SceneObject& copy = engine::Instantiate(*source);
    engine::Destroy(source);
    return copy;
  }
};

TEST_F(ScreenTest, TallScreensKeepWidthAndWideOnesHeight) {
  const struct {
    // The reference is 1080x1920. A screen of 1536x2048 is wider in shape, so the canvas keeps the
    // height of 1920 and becomes 1920 * 1536 / 2048 = 1440 wide. At 1080x2400 it keeps the width
    // and grows in height.
    Vector2 screen, canvas;
    // The flat camera shows 5.4 units to each side in all cases: 5.4 * 2048 / 1536 = 7.2. The deep
    // one opens up only on taller screens: 2 * atan(tan(30°) * 2400 / 1920) = 71.635°. On wider
    // ones it stays at 60°.
    float cameraSize, fieldOfView;
  } cases[] = {{{1080, 1920}, {1080, 1920}, 9.6f, 60},
               {{1080, 2400}, {1080, 2400}, 12, 71.635f},
               {{1536, 2048}, {1440, 1920}, 7.2f, 60},
               {{2560, 1080}, {4551.111f, 1920}, 2.278f, 60}};
  const auto* flat = Make("<Object><Camera isOrthographic='true'/><ResizeCamera/></Object>")
                         .GetComponent<engine::Camera>();
  const auto* deep =
      Make("<Object><Camera/><VertMinusCameraFov/></Object>").GetComponent<engine::Camera>();
  // The cameras are older than the loop, so each case also checks that they follow the new size.
  for (const auto& [screen, canvas, cameraSize, fieldOfView] : cases) {
    engine::SetScreenSize(screen);
    Run(0);
    EXPECT_LT(glm::distance(ScreenKit::GetCanvasSize(), canvas), 0.01f);
    EXPECT_NEAR(flat->orthographicSize, cameraSize, 0.001f);
    EXPECT_NEAR(deep->fieldOfView, fieldOfView, 0.01f);
  }
}

TEST_F(ScreenTest, ElementsKeepClearOfNotches) {
  const struct {
    Vector2 screen;
    // A null function and the answer -1 both mean that the height is unknown; at 1080x2160, 4
    // percent is then cut off. A known height counts in pixels: 1 - 96 / 2170 = 0.95576.
    float (*measure)();
    float top;
  } cases[] = {{{1080, 1920}, nullptr, 1},
               {{1080, 2160}, nullptr, 0.96f},
               {{1080, 2160}, [] { return -1.0f; }, 0.96f},
               {{1080, 2170}, [] { return 96.0f; }, 0.95576f}};
  const engine::RectTransform* screenFiller = nullptr;
  for (const auto& [screen, measure, top] : cases) {
    engine::SetScreenSize(screen);
    AdjustSafeArea::GetSafeAreaTopHeight = measure;
    const char* area = "<Object rect='stretch'><AdjustSafeArea/></Object>";
    const char* backdrop =
        "<Object rect='stretch'><AdjustSafeArea ignoreTopAdjust='true'/></Object>";
    // Checked before Run(0): a new element is already adjusted when it is created.
    EXPECT_NEAR(Make(area).GetRect()->GetAnchorMax().y, top, 0.0001f);
    EXPECT_EQ(Make(backdrop).GetRect()->GetAnchorMax().y, 1);
    // Kept from the first case, so that the later cases test an element that has seen another
    // screen size before.
    if (!screenFiller) screenFiller = Make(area).GetRect();
    Run(0);
    EXPECT_NEAR(screenFiller->GetAnchorMax().y, top, 0.0001f)
        << "must follow the size of the screen";
  }
  // The function is static and would also apply to later tests.
  AdjustSafeArea::GetSafeAreaTopHeight = nullptr;
}

TEST_F(ScreenTest, ContentGrowsUpToMaxWidth) {
  for (const auto& [wanted, given] : {std::pair(500, 300), std::pair(200, 200)}) {
    SceneObject& object = Make(fmt::format(
        "<Object rect='center 10x10'><LayoutElement preferredWidth='{}'/>"
        "<AdvancedLayoutElement useMaxWidth='true' maxWidth='300' priority='2'/></Object>",
        wanted));
    // The maximum is a limit and not a wish: 500 is cut to 300, but 200 is not stretched.
    EXPECT_EQ(engine::GetPreferredWidth(*object.GetRect()), given);
  }
}

TEST_F(ScreenTest, ChildrenAreArrangedOnCircleOrArc) {
  // Angles count counterclockwise from the right, on a radius of 100. A full circle is divided by
  // the number of children: four children stand 90° apart, and from initAngle 90 they take the
  // top, left, bottom and right.
  const struct {
    const char* attributes;
    // An arc is divided by the gaps between children: three on 180° stand 90° apart. A single
    // centred child stands in the middle, at 90°. With keepRadLen, the step is an arc length:
    // 157.08 / 100 is 90° in radians, so two centred children stand at 45° and 135°, where 100 *
    // cos(45°) = 70.71.
    std::vector<Vector2> places;
  } cases[] = {{"initAngle='90'", {{0, 100}, {-100, 0}, {0, -100}, {100, 0}}},
               {"mode='Sector' initAngle='90'", {{0, 100}}},
               {"mode='Sector' sectorAngle='180'", {{100, 0}, {0, 100}, {-100, 0}}},
               {"mode='Sector' sectorAngle='180' sectorClockwise='false'", {{100, 0}, {-100, 0}}},
               {"mode='Sector' sectorAngle='180' sectorAlignCenter='true'", {{0, 100}}},
               {"mode='Sector' sectorAngle='180' sectorAlignCenter='true' keepRadLen='true'"
                " keepRadLenVal='157.07963'",
                {{70.71f, 70.71f}, {-70.71f, 70.71f}}}};
  for (const auto& [attributes, places] : cases) {
    std::string children;
    // The children are declared at the left edge, so the expected places show that the group has
    // moved them.
    for (std::size_t i = 0; i < places.size(); ++i) children += "<Object rect='left 20x40'/>";
    SceneObject& group = Make(
        fmt::format("<Object rect='center 300x300'><Canvas/><CircleLayoutGroup {}/>{}</Object>",
                    attributes, children));
    Run(0);
    for (std::size_t i = 0; i < places.size(); ++i) {
      const engine::RectTransform& child = *group.GetChildren()[i]->GetRect();
      EXPECT_LT(glm::distance(Vector2(child.GetLocalPosition()), places[i]), 0.01f)
          << attributes << " " << i;
      EXPECT_EQ(child.GetSize(), Vector2(20, 40));
    }
  }
}

TEST_F(ScreenTest, FindsInterfaceCameraByName) {
  Make("<Object name='Main'><Camera/></Object>");
  // A camera elsewhere in the scene does not count without a UICamera component.
  EXPECT_EQ(UICamera::GetUICamera(), nullptr);
  SceneObject& holder =
      Make("<Object name='Interface'><UICamera/><Object name='UICam'><Camera/></Object></Object>");
  EXPECT_EQ(UICamera::Current->UiCam->GetName(), "UICam");
  engine::Destroy(&holder);
  // The static reference must become empty with its object and not point to a destroyed one.
  EXPECT_FALSE(UICamera::Current);
}

}  // namespace
}  // namespace racer::core
