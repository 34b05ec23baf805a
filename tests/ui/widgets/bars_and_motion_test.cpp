/*
 * Measures bars, layout groups and small animations by the sizes and positions they produce. The
 * bar tests set a value and compare the resulting geometry with numbers that follow from the
 * layout text. The motion tests advance time in steps and look at positions, angles and touch
 * settings at chosen moments, including after an interruption. Tests that stop the global time
 * scale set it back to 1 when they end.
 */
#include "engine/ui/layout_element.h"
#include "support/widget_test.h"
#include "ui/widgets/activate_animation.h"
#include "ui/widgets/adapter_grid_layout_group.h"
#include "ui/widgets/canvas_group_fade.h"
#include "ui/widgets/dot_animation_pro.h"
#include "ui/widgets/drag_rotate.h"
#include "ui/widgets/line_slider.h"
#include "ui/widgets/plane_bg_display.h"
#include "ui/widgets/rotate_animation.h"
#include "ui/widgets/sprite_slider.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::ui {
namespace {

using namespace engine;

class BarsTest : public test::WidgetTest {};

TEST_F(BarsTest, MaskedBarFollowsValueAndResize) {
  Show(R"(<Use template="kit/bar" name="bar" rect="center 410x52"/>
          <Object name="tall" rect="center 40x200"><WrappedSlider boundTransform="way" bgRectTransform="back" rectMask="mask" sliderType="Vertical"/>
            <Object name="back"/><Object name="way" rect="center 10x10"><Object name="mask"/></Object></Object>)");
  WrappedSlider& bar = Find<WrappedSlider>("bar");
  const RectTransform& fill = *bar.fillImage->GetObject().GetRect();
  // The fill can use the bar's width less 10: 400 * 0.25 = 100, and 800 * 0.25 = 200 after the
  // resize, which must apply without setting the value again. Values above 1 are not limited, so
  // 1.5 gives 1200.
  bar.SetValue(0.25f);
  EXPECT_FLOAT_EQ(fill.GetWidth(), 100);
  bar.GetRect().SetWidth(810);
  EXPECT_FLOAT_EQ(fill.GetWidth(), 200);
  bar.SetValue(1.5f);
  EXPECT_FLOAT_EQ(fill.GetWidth(), 1200);
  // The duration follows the distance the fill's end travels, at 400 units per second. Going from
  // 20 to 70 out of 100 is half the way: 800 / 2 = 400 units take 1 second, and 600 / 2 = 300 take
  // 0.75.
  EXPECT_FLOAT_EQ(CalculateProgressDuration(bar, 20, 70, 100), 1);
  EXPECT_FLOAT_EQ(CalculateProgressDuration(20, 70, 100, 600), 0.75f);

  WrappedSlider& tall = Find<WrappedSlider>("tall");
  tall.SetValue(0.5f);
  // The mask is as wide as the bar, although its parent starts as 10x10, and half of the bar's 200
  // high. A new maximum of 300 applies to the current value at once: 300 / 2 = 150.
  EXPECT_EQ(Find<RectTransform>("mask").GetSize(), Vector2(40, 100));
  tall.SetMaxSize(300);
  EXPECT_EQ(Find<RectTransform>("mask").GetSize(), Vector2(40, 150));
}

TEST_F(BarsTest, LineSliderPutsALineBetweenSteps) {
  Show(R"(<Object name="bar"><LineSlider linePrefab="line"/>
            <Object name="slider"><Slider/></Object>
            <Object name="lineParent" rect="left 500x20"><Object name="line"><LineItem/></Object></Object>
          </Object>)");
  LineSlider& bar = Find<LineSlider>("bar");
  const auto places = [&] {
    std::string text;
    for (const SceneObject* line : bar.lineParent->GetObject().GetChildren()) {
      // Hidden lines are skipped, since the bar may keep lines it does not need at the moment.
      if (line->IsActive()) text += fmt::format("{} ", line->GetTransform().GetLocalPosition().x);
    }
    return text;
  };
  bar.SetValue(3, 5);
  // Five steps over a width of 500 need four lines, one every 500 / 5 = 100; the ends get none.
  EXPECT_EQ(places(), "100 200 300 400 ");
  EXPECT_FLOAT_EQ(bar.slider->GetFraction(), 0.6f);
  // A maximum of zero cannot be divided into steps, so the lines stay as they were.
  bar.SetValue(3, 0);
  EXPECT_EQ(places(), "100 200 300 400 ");
  bar.SetValue(1, 1);
  EXPECT_EQ(places(), "");
}

TEST_F(BarsTest, SpriteSliderKeepsItsLeftEnd) {
  SceneObject& object = SceneObject::Create("bar");
  SpriteSlider& bar = object.AddComponent<SpriteSlider>();
  bar.sliderImg = &SceneObject::Create("image", &object).AddComponent<SpriteRenderer>();
  bar.sliderImg->size = {4, 1};
  bar.fullWidth = 4;
  bar.widthRatio = 0.5f;
  // Even at 0 the sprite keeps 4 * 0.5 = 2 of its width. It is placed by its center, so it moves
  // to -1, which leaves the left end at -1 - 1 = -2, the same as at full width.
  bar.SetSlider(0);
  EXPECT_EQ(bar.sliderImg->size, Vector2(2, 1));
  EXPECT_FLOAT_EQ(bar.sliderImg->GetTransform().GetLocalPosition().x, -1);
}

TEST_F(BarsTest, LayoutElementLimitsPreferredWidth) {
  Show(
      R"(<Object name="box"><AdvancedLayoutElement useMaxWidth="true" maxWidth="300" priority="5"/><LayoutElement preferredWidth="500"/></Object>)");
  RectTransform& box = Find<RectTransform>("box");
  EXPECT_EQ(GetPreferredWidth(box), 300);
  // Index 1 is the plain element, because the AdvancedLayoutElement comes first and is a
  // LayoutElement too. Its maximum only lowers a width: 500 became 300, but 200 stays.
  box.GetObject().GetComponents<LayoutElement>()[1]->SetPreferredWidth(200);
  EXPECT_EQ(GetPreferredWidth(box), 200);
}

TEST_F(BarsTest, GridAlignsLastLineAndCanOverlap) {
  const auto places = [&](const std::string& settings) {
    Show(
        R"(<Object name="grid" rect="top-left 320x320"><AdapterGridLayoutGroup cellSize="100" spacing="10" )" +
        settings + R"(/>
              <Object name="a"/><Object name="b"/><Object name="c"/><Object name="d"/></Object>)");
    std::string text;
    for (const char* name : {"a", "b", "c", "d"}) {
      const RectTransform& cell = Find<RectTransform>(name);
      // Takes the upper left corner of the cell, with y counted downwards. Subtracting from 0
      // instead of negating keeps a zero from being printed as "-0".
      const Vector2 corner = cell.GetOffsetMin() + Vector2(0, cell.GetHeight());
      text += fmt::format("{:.0f},{:.0f} ", corner.x, 0 - corner.y);
    }
    // The names repeat in every layout, so the old screen has to go before the next one is
    // searched.
    Destroy(screen);
    return text;
  };
  // Three cells fit in a line, as 3 * 100 + 2 * 10 = 320. The fourth is centered alone on the
  // second line at (320 - 100) / 2 = 110. Starting from the right mirrors the full line but leaves
  // the last cell where it was.
  EXPECT_EQ(places(R"(alignment="Top")"), "0,0 110,0 220,0 110,110 ");
  EXPECT_EQ(places(R"(alignment="Top" startCorner="UpperRight")"), "220,0 110,0 0,0 110,110 ");
  // Four cells in one row would need 430 of the 320 available, so they overlap: the step shrinks
  // to (320 - 100) / 3, about 73.3.
  EXPECT_EQ(places(R"(austerity="true" constraint="FixedRowCount" constraintCount="1")"),
            "0,0 73,0 147,0 220,0 ");
}

class MotionTest : public test::WidgetTest {
 public:
  // Public so that the derived test class can bind it by this class's name.
  void Record(DragRotateType, int direction) { received.push_back(direction); }
  std::vector<int> received;
};

TEST_F(MotionTest, HidingGroupLetsTouchesThroughImmediately) {
  Show(R"(<Object name="group"><CanvasGroup/></Object>)");
  CanvasGroup& group = Find<CanvasGroup>("group");
  bool isDone = false;
  SetCanvasGroupActiveAnim(group, false, 0.3f, Ease::Linear, [&] { isDone = true; });
  // Touches pass through as soon as hiding begins, long before the group is transparent. When it
  // is shown, they are blocked again only after the fade has finished.
  EXPECT_FALSE(group.blocksTouches);
  Run(0.4);
  EXPECT_TRUE(isDone);
  EXPECT_EQ(group.GetAlpha(), 0);
  SetCanvasGroupActiveAnim(group, true, 0.3f);
  Run(0.1);
  EXPECT_FALSE(group.blocksTouches);
  Run(0.3);
  EXPECT_TRUE(group.blocksTouches);
}

TEST_F(MotionTest, InterruptedEntranceEndsAtItsPosition) {
  Show(
      R"(<Object name="dot" rect="center 10x10 x=50"><DotAnimationPro startLocalOffset="100" moveType="Left"/></Object>)");
  DotAnimationPro& dot = Find<DotAnimationPro>("dot");
  RectTransform& rect = dot.GetRect();
  EXPECT_GT(rect.GetAnchoredPosition().x, 60);
  dot.ShowAnim();
  // The entrance starts 100 to the right of the resting place, 50 + 100 = 150, and moves left.
  // Restarting halfway must still measure from 50, not from where the dot happens to be.
  EXPECT_EQ(rect.GetAnchoredPosition().x, 150);
  Run(0.1);
  // Deactivating cuts the animation short; the dot must jump to its resting place, or it would be
  // out of place when shown again.
  dot.GetObject().SetActive(false);
  EXPECT_EQ(rect.GetAnchoredPosition().x, 50);
}

TEST_F(MotionTest, ClaimableItemsBounceRepeatedly) {
  Show(
      R"(<Object name="gift"><ActivateAnimation canClaimObj="box"/><Object name="box" rect="center 10x10 y=7"/></Object>)");
  const RectTransform& box = Find<RectTransform>("box");
  Run(0.95);
  EXPECT_EQ(box.GetAnchoredPosition().y, 7);
  float low = 7, high = 7;
  // Samples single frames for about a second to catch both extremes of the bounce: roughly 16
  // below the resting height of 7 and 21 above it.
  for (int i = 0; i < 60; ++i) {
    Run(0);
    low = std::min(low, box.GetAnchoredPosition().y);
    high = std::max(high, box.GetAnchoredPosition().y);
  }
  EXPECT_NEAR(low, -9, 1);
  EXPECT_NEAR(high, 28, 1);
  // Together with the second spent sampling, this makes two full cycles of 1.86 seconds since the
  // box was seen at rest, so it must be at rest again.
  Run(1.86 * 2 - 1);
  EXPECT_NEAR(box.GetAnchoredPosition().y, 7, 0.5);
}

TEST_F(MotionTest, OnlyLongHorizontalSwipesCount) {
  Show(
      R"(<Object name="model"><Shape/><DragRotate rotateTr="body"/><Object name="body"/></Object>)");
  Find<DragRotate>("model").SetDirectionAction(Bind<&MotionTest::Record>(this));
  const struct {
    Vector2 way;
    std::vector<int> directions;
  } cases[] = {{{-350, 100}, {1}}, {{350, 0}, {-1}}, {{-350, 320}, {}}, {{-250, 0}, {}}};
  for (const auto& [way, directions] : cases) {
    received.clear();
    Press({500, 500});
    MoveTo({500, 500});
    // A short first move begins the drag, and the next one, from 0.05 to 1.05, covers exactly the
    // distance given in the case.
    MoveTo(Vector2(500) + way * 0.05f);
    MoveTo(Vector2(500) + way * 1.05f);
    Release(Vector2(500) + way * 1.05f);
    EXPECT_EQ(received, directions) << way.x;
  }
  EXPECT_NE(Find<Transform>("body").GetLocalEuler().y, 0);
}

TEST_F(MotionTest, RotatesInRealTimeAndStaysInPhase) {
  RotateAnimation& turning = SceneObject::Create("wheel").AddComponent<RotateAnimation>();
  Run(0);
  Time::SetScale(0);
  Run(1);
  // The wheel turns clockwise by 75 degrees a second, read as 360 - 75 = 285, even though scaled
  // time stands still.
  EXPECT_NEAR(turning.GetTransform().GetLocalEuler().z, 360 - 75, 2);
  turning.StopAnim();
  Run(1);
  turning.StartAnim();
  Run(0);
  // The angle comes from the clock and not from where the wheel stopped: after two seconds it is
  // at 150 degrees, as if it had kept turning. This keeps several wheels in step.
  EXPECT_NEAR(turning.GetTransform().GetLocalEuler().z, 360 - 150, 4);
  Time::SetScale(1);
}

// The background is as large as the view at the far plane.
TEST_F(MotionTest, BackgroundFillsTheView) {
  Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
  camera.isOrthographic = true;
  camera.orthographicSize = 9.6f;
  camera.farPlane = 50;
  Show(R"(<Object name="back"><PlaneBgDisplay designedImageSize="1080,1920"/></Object>)");
  PlaneBgDisplay& back = Find<PlaneBgDisplay>("back");
  back.plane = &SceneObject::Create("plane", &back.GetObject()).GetTransform();
  back.mainCamera = &camera;
  // Called by hand because the plane and the camera are assigned only after the layout has been
  // shown.
  back.OnFirstFrame();
  // The plane measures 10 units at scale 1, hence the factor. The view is 2 * 9.6 = 19.2 high and,
  // at 1080 to 1920, 10.8 wide.
  EXPECT_NEAR(back.plane->GetWorldScale().x * 10, 10.8f, 0.01f);
  EXPECT_NEAR(back.plane->GetWorldScale().z * 10, 19.2f, 0.01f);
  // One unit nearer than the far plane at 50, so that the background is not clipped.
  EXPECT_NEAR(back.plane->GetPosition().z, 49, 0.01f);
}

}  // namespace
}  // namespace racer::ui
