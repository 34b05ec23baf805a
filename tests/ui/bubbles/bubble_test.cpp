/*
 * Tests where bubbles appear and what closes them. The fixture sets up an orthographic camera,
 * puts targets on a canvas and gives the controller the camera; the tests then show bubbles, run
 * time forward and compare areas, alpha and state. Later calls of ShowAt show the same text bubble
 * again, so a reference from the first call stays useful.
 */
#include "core/dialog/common_msg_dialog.h"
#include "engine/render/camera.h"
#include "engine/ui/screen_points.h"
#include "support/widget_test.h"
#include "ui/bubbles/bubble_controller.h"

namespace racer::ui {
namespace {

using namespace engine;

struct Closes : Tracked {
  void OnClose() { ++count; }
  int count = 0;
};

// One world unit of the camera is 100 canvas units.
class BubbleTest : public test::WidgetTest {
 protected:
  BubbleTest() {
    camera = &SceneObject::Create("uicamera").AddComponent<Camera>();
    camera->isOrthographic = true;
    // Half the height of the view: 2 * 9.6 units at 100 canvas units each make a screen 1920 high,
    // with its middle at 960.
    camera->orthographicSize = 9.6f;
    Show(
        R"(<Object name="left" rect="left 100x100"/><Object name="middle" rect="center 100x100"/>)");
    bubbles = &BubbleController::Instance();
    BubbleController::SetupCameraGetter([camera = camera] { return camera.Get(); });
  }
  TextTipsBubble& ShowAt(const std::string& name, const TextTipsBubble::Setter& setter = {}) {
    return bubbles->ShowTextBubble({"Trains your athletes.", "Milk"}, Find<RectTransform>(name),
                                   setter);
  }
  // Returns the area of a part, measured from the lower left corner of the screen.
  Rect GetArea(const TipsBubbleBase& bubble, const std::string& part) const {
    const RectTransform& rect = *bubble.GetObject().Find(part)->GetRect();
    const Rect local = rect.GetLocalRect();
    const Vector2 corner = LocalToScreen(rect, camera.Get(), {local.x, local.y});
    // Rounds the corner, because the conversion through the camera can leave small errors that
    // exact comparisons would notice.
    return {std::round(corner.x), std::round(corner.y), local.width, local.height};
  }
  static float GetAlpha(const TextTipsBubble& bubble) {
    return bubble.GetComponent<CanvasGroup>()->GetAlpha();
  }

  Ref<Camera> camera;
  Ref<BubbleController> bubbles;
};

TEST_F(BubbleTest, PointsAtItsTargetAndStaysOnTheScreen) {
  const auto up = [](TextTipsBubble& bubble) { bubble.SetOffset({0, 0.7f}); };
  TextTipsBubble& above = ShowAt("middle", up);
  Run(0.3);
  const Rect panel = GetArea(above, "content"), arrow = GetArea(above, "arrow");
  EXPECT_NEAR(arrow.Center().x, 540, 1);
  // The offset of 0.7 units lifts the arrow 70 above the target's middle, to 1030; the panel
  // starts 44 higher, at 1074.
  EXPECT_EQ(arrow.y, 960 + 70);
  EXPECT_NEAR(panel.Center().x, 540, 1);
  EXPECT_EQ(panel.y, arrow.y + 44);
  EXPECT_GT(panel.height, 120);

  ShowAt("left", up);
  Run(0.3);
  EXPECT_EQ(GetArea(above, "content").x, 40);
  const float reach = GetArea(above, "content").width * 0.075f;
  // The target's middle is at 50, but the arrow keeps 7.5% of the panel's width from its edge.
  // With a width of 400, it would be at 40 + 30 = 70.
  EXPECT_NEAR(GetArea(above, "arrow").Center().x, std::max(50.0f, 40 + reach), 1);

  TextTipsBubble& below =
      bubbles->ShowFlipYTextBubble(std::string("Milk"), Find<RectTransform>("middle"), up);
  Run(0.3);
  EXPECT_EQ(GetArea(below, "arrow").y + 58, 960 - 70);
  EXPECT_FALSE(below.GetTitleText().GetObject().IsActive());
}

TEST_F(BubbleTest, MenuWithoutRoomBelowIsAboveItsTarget) {
  Show(R"(<Object name="middle" rect="center 100x100"/>
          <Object name="low" rect="bottom 100x100"/>
          <Object name="menu">
            <TipsBubbleBase canvasGroup="body" FollowTarget="false"/>
            <Use template="social/menu_bubble" name="body" panel="center 440x100 y=-44 pivot=0.5,1"
                 arrow="center 36x58 pivot=0.5,1"><Object name="item" rect="center 400x200"/></Use>
          </Object>)");
  TipsBubbleBase& menu = Find<TipsBubbleBase>("menu");
  menu.ShowTipsBelow(Find<RectTransform>("middle"));
  const Rect below = GetArea(menu, "content");
  // The target's lower edge is at 910. The menu overlaps it by 12, and the panel hangs 44 lower,
  // so its top is at 878.
  EXPECT_EQ(below.y + below.height, 960 - 50 + 12 - 44);
  menu.ShowTipsBelow(Find<RectTransform>("low"));
  // Mirrored above the target, whose upper edge is at 100: the panel starts at 132.
  EXPECT_EQ(GetArea(menu, "content").y, 100 - 12 + 44);
}

TEST_F(BubbleTest, ClosesAfterTimeoutOrTouchElsewhere) {
  Closes closes;
  Tap({20, 20});
  TextTipsBubble& bubble = ShowAt("middle");
  bubble.onBubbleClose += Bind<&Closes::OnClose>(&closes);
  Run(0.3);
  Tap({20, 20});  // the second tap of a double tap
  EXPECT_TRUE(bubble.IsShowing());
  Run(0.3);
  EXPECT_EQ(GetAlpha(bubble), 1);
  Tap(GetArea(bubble, "content").Center());
  EXPECT_TRUE(bubble.IsShowing());
  Tap({20, 20});
  EXPECT_FALSE(bubble.IsShowing());
  EXPECT_EQ(GetAlpha(bubble), 0);
  ShowAt("middle");
  Tap({500, 20});  // on something else, such as another tab
  EXPECT_FALSE(bubble.IsShowing());

  ShowAt("middle", [](TextTipsBubble& one) { one.SetOffset({3, 3}); });
  Run(5.1);
  EXPECT_TRUE(bubble.IsShowing());
  EXPECT_LT(GetAlpha(bubble), 1);
  // If the bubble is shown again while it fades out, it stays.
  ShowAt("middle");
  Run(1);
  EXPECT_TRUE(bubble.IsShowing());
  EXPECT_EQ(GetAlpha(bubble), 1);
  // Makes 5.5 seconds since the bubble was shown again, so the timeout restarted then.
  Run(4.5);
  EXPECT_FALSE(bubble.IsShowing());
  // Two touches elsewhere and the last timeout; the interrupted fade does not count.
  EXPECT_EQ(closes.count, 3);
  // Showing the bubble without a setter has undone the offset of {3, 3}.
  EXPECT_EQ(bubble.offset, Vector2(0, 0.25f));
}

TEST_F(BubbleTest, ClosesWithItsDialog) {
  core::CommonMsgDialogCtx question;
  question.BtnTxtNegative = "No";
  core::Open<core::CommonMsgDialog>(std::move(question));
  const TextTipsBubble& bubble = ShowAt("middle");
  Run(0.5);
  EXPECT_TRUE(bubble.IsShowing());
  core::Close<core::CommonMsgDialog>();
  // Only one second has passed since the bubble appeared, so its timeout cannot have closed it.
  Run(0.5);
  EXPECT_FALSE(bubble.IsShowing());
}

}  // namespace
}  // namespace racer::ui
