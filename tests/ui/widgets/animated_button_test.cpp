/*
 * Drives buttons with simulated touches and checks their animation, click handling, sounds and
 * disabled looks. Each test builds a screen from layout text, attaches counters to its buttons,
 * then presses, waits and releases at fixed points. The waits matter: a click blocks further input
 * for a moment, and this pause is shared by all animated buttons, so tests let it run out between
 * taps that are meant to count. The counters belong to the fixture and add up over every watched
 * button.
 */
#include "ui/widgets/animated_button.h"

#include "core/audio/audio_controller.h"
#include "core/dialog/dialog.h"
#include "engine/audio/audio_system.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"
#include "engine/widgets/scroll_view.h"
#include "support/widget_test.h"
#include "ui/widgets/button_down_effect.h"
#include "ui/widgets/long_click_button.h"

namespace racer::ui {
namespace {

using namespace engine;

class AnimatedButtonTest : public test::WidgetTest {
 public:
  // The handlers are public because each test is a derived class, and C++ does not let it form a
  // pointer to a protected member through the name of the base class.
  void Count() { ++clicks; }
  void CountLong() { ++longClicks; }
  void Complain() { core::AudioController::PlayShotWithLoad(core::AudioConstant::SfxFail); }

 protected:
  // Adds handlers on each call, so watching the same button twice would count its clicks double.
  AnimatedButton& Watch(const std::string& name) {
    AnimatedButton& button = Find<AnimatedButton>(name);
    button.onClick += Bind<&AnimatedButtonTest::Count>(this);
    button.onLongClick += Bind<&AnimatedButtonTest::CountLong>(this);
    return button;
  }
  // Measures the transform that the button animates, which need not be the button's own.
  float GetScale(const AnimatedButton& button) { return button.GetAnimated().GetLocalScale().x; }

  // The middle is computed from the rectangle, since the transform's own position is its pivot,
  // which may lie elsewhere and stay still while the middle moves. The cast throws if the animated
  // transform is not a RectTransform.
  Vector3 GetMiddle(const AnimatedButton& button) {
    const auto& rect = dynamic_cast<const RectTransform&>(button.GetAnimated());
    const Rect area = rect.GetLocalRect();
    return rect.ToWorld({area.x + area.width / 2, area.y + area.height / 2, 0});
  }

  int clicks = 0, longClicks = 0;
};

// The centers of the two buttons below: 400 / 2 = 200 and 44 + 112 / 2 = 100, with the second one
// 500 further right.
constexpr Vector2 First{200, 100}, Second{700, 100};
const std::string TwoButtons = R"(
  <Use template="kit/button_m" name="first" rect="bottom-left 400x112 y=44"/>
  <Use template="kit/button_m" name="second" rect="bottom-left 400x112 x=500 y=44"/>)";

TEST_F(AnimatedButtonTest, ShrinksAndSpringsBackWhileTimeIsStopped) {
  Show(TwoButtons);
  const AnimatedButton& button = Watch("first");
  // With scaled time stopped, the animation can only advance in real time, as it must while the
  // game is paused.
  Time::SetScale(0);
  const Vector3 middle = GetMiddle(button);
  Press(First);
  Run(0.1);
  EXPECT_FLOAT_EQ(GetScale(button), 0.9f);
  EXPECT_NEAR(glm::distance(GetMiddle(button), middle), 0, 0.01f);
  Release(First);
  Run(0.05);
  // The button overshoots its normal size before it settles at 1.
  EXPECT_GT(GetScale(button), 1.05f);
  Run(0.2);
  EXPECT_FLOAT_EQ(GetScale(button), 1);
  EXPECT_NEAR(glm::distance(GetMiddle(button), middle), 0, 0.01f);
  EXPECT_EQ(clicks, 1);
  // The scale is global. Failed EXPECT checks do not leave the test, so this line is still reached
  // after them.
  Time::SetScale(1);
}

TEST_F(AnimatedButtonTest, ReturnsToPositionSetDuringPress) {
  Show(
      R"(<Object name="first" rect="bottom-left 400x112 y=44"><Shape/><AnimatedButton/></Object>)");
  engine::RectTransform& rect = Watch("first").GetRect();
  Press(First);
  Run(0.1);
  // The position changes while the button is still shrunk. The release must end exactly there,
  // without adding back anything from the press.
  rect.SetAnchoredPosition({0, 44});
  Release(First);
  Run(0.3);
  EXPECT_EQ(rect.GetAnchoredPosition(), Vector2(0, 44));
}

TEST_F(AnimatedButtonTest, ClickBlocksAllButtonsBriefly) {
  const std::string quick = R"(
    <Object name="quick" rect="bottom-left 400x112 y=44"><Shape/><AnimatedButton quickClick="true"/></Object>
    <Use template="kit/button_m" name="second" rect="bottom-left 400x112 x=500 y=44"/>)";
  // An ordinary button blocks the tap on its neighbor 0.15 seconds later, so one click is counted;
  // with quickClick both count. After another 0.3 seconds the neighbor responds in either case.
  const struct {
    std::string screen, first;
    int clicksAfterAFifth;
  } cases[] = {{TwoButtons, "first", 1}, {quick, "quick", 2}};
  for (const auto& [layout, first, expected] : cases) {
    clicks = 0;
    Show(layout);
    Watch(first);
    Watch("second");
    Tap(First);
    Run(0.15);
    Tap(Second);
    EXPECT_EQ(clicks, expected) << first;
    Run(0.3);
    Tap(Second);
    EXPECT_EQ(clicks, expected + 1) << first;
    // Lets the pause from the last tap end, or it would swallow the first tap of the next case.
    Run(0.4);
    Destroy(screen);
  }
  // The pause applies even if the click has closed its screen.
  Show(TwoButtons);
  Tap(First);
  // The pause must not depend on the button that started it: it has to outlive the button and
  // still end by itself.
  Destroy(screen);
  EXPECT_TRUE(AnimatedButton::IsInputBlocked());
  Run(0.4);
  EXPECT_FALSE(AnimatedButton::IsInputBlocked());
}

TEST_F(AnimatedButtonTest, RepeatedTapsDoNotHitNewDialog) {
  Show(TwoButtons);
  Watch("first");
  AnimatedButton::IgnoreEarlyTaps();
  // The taps come 0.35 seconds apart, 1.4 in total, and still none counts, so each early tap
  // restarts the wait. A gap of 0.55 seconds is enough to end it.
  for (int i = 0; i < 4; ++i) {
    Run(0.35);
    Tap(First);
  }
  EXPECT_EQ(clicks, 0);
  for (int i = 0; i < 2; ++i) {
    Run(0.55);
    Tap(First);
    Run(0.2);
    Tap(First);  // does not restart the pause after a click
  }
  EXPECT_EQ(clicks, 2);
  // This is 0.2 + 0.15 = 0.35 seconds after the last click, long enough for its pause to end,
  // though only 0.15 after the ignored tap.
  Run(0.15);
  Tap(First);
  EXPECT_EQ(clicks, 3);
  // A tap that begins too early is ignored, however late it ends.
  AnimatedButton::IgnoreEarlyTaps();
  Run(0.3);
  Press(First);
  Run(0.4);
  Release(First);
  EXPECT_EQ(clicks, 3);
}

TEST_F(AnimatedButtonTest, LongClicksRepeatAndSuppressTheClick) {
  Show(
      R"(<Object name="first" rect="bottom-left 400x112"><Shape/><AnimatedButton longClickable="true"/></Object>)");
  AnimatedButton& button = Watch("first");
  const int soundsBefore = core::AudioController::GetShotCount();
  Press(First);
  // The first long click comes between 0.4 and 0.55 seconds, and the next follows within another
  // 0.1.
  Run(0.4);
  EXPECT_EQ(longClicks, 0);
  Run(0.15);
  EXPECT_EQ(longClicks, 1);
  Run(0.1);
  EXPECT_EQ(longClicks, 2);
  // Two long clicks have been reported, but the whole press makes one sound.
  EXPECT_EQ(core::AudioController::GetShotCount(), soundsBefore + 1);
  // The button may be disabled while the finger is still down, such as when coins run out.
  button.SetInteractable(false);
  Release(First);
  Run(1);
  EXPECT_EQ(longClicks, 2);
  button.SetInteractable(true);
  // The release that ends a long press is not a click. The tap below shows that this applies to
  // that press alone.
  EXPECT_EQ(clicks, 0);
  Tap(First);
  EXPECT_EQ(clicks, 1);
}

TEST_F(AnimatedButtonTest, DraggingScrollsWithoutClicking) {
  // The button lies 1764 below the top of the content, which on a screen 1920 high puts its center
  // at y = 100, where First is.
  Show(R"(
    <Object name="list" rect="stretch">
      <Shape/><ScrollView content="content"/>
      <Object name="content" rect="top-stretch 4000">
        <Object name="first" rect="top-left 400x112 y=-1764"><Shape/><AnimatedButton longClickable="true"/></Object>
      </Object>
    </Object>)");
  Watch("first");
  RectTransform& content = Find<RectTransform>("content");
  Press(First);
  // Moves in small steps, as a finger does. The drag takes the touch away from the button, so
  // holding on for a second gives no long click and the release gives no click.
  for (int way = 0; way < 300; way += 4) MoveTo(First + Vector2(0, way));
  Run(1);
  Release(First + Vector2(0, 300));
  EXPECT_GT(content.GetAnchoredPosition().y, 30);
  EXPECT_EQ(clicks, 0);
  EXPECT_EQ(longClicks, 0);
}

// A dialog with no behavior of its own, registered as a component so that the layout can name it
// as a tag.
class QuietDialog : public core::Dialog<> {
  BOOST_DESCRIBE_CLASS(QuietDialog, (Dialog<>), (), (), ())
};
RACER_COMPONENT(QuietDialog);

TEST_F(AnimatedButtonTest, CloseButtonPlaysSoundAndClosesDialog) {
  Instantiate(*FindTemplate("app/sound"));
  Show(R"(<QuietDialog/><Use template="kit/popup" name="panel" rect="bottom-left 900x500"/>)");
  std::vector<float> received;
  AudioSystem::Instance().Record(&received);
  // The close button sits at the panel's top right corner, (900, 500), so the tap lands at (868,
  // 484).
  Tap({900 + 12 - 44, 500 + 28 - 44});
  EXPECT_FALSE(screen);
  // The sound is created on a worker thread.
  EXPECT_TRUE(WaitFor([&] {
    Run(0.01);
    return std::ranges::any_of(received, [](float sample) { return sample > 0.01f; });
  }));
  // Recording has to stop here because the local vector is about to be destroyed.
  AudioSystem::Instance().Record(nullptr);
}

TEST_F(AnimatedButtonTest, EachClickIsHeardOnce) {
  using core::AudioController;
  Show(TwoButtons);
  Watch("first");
  // This handler plays a sound of its own. The count still rises by one, so the usual click sound
  // must give way to it.
  Watch("second").onClick += Bind<&AnimatedButtonTest::Complain>(this);
  for (const Vector2& place : {First, Second}) {
    const int before = AudioController::GetShotCount();
    Tap(place);
    EXPECT_EQ(AudioController::GetShotCount(), before + 1);
    // Without this wait the pause after the first click would block the second tap.
    Run(1);
  }
}

TEST_F(AnimatedButtonTest, IgnoresTapsWhileDisabledOrLoading) {
  Show(R"(
    <Use template="kit/button_m" name="first" rect="bottom-left 400x112" face="grass" words="Buy"/>
    <Object name="second" rect="bottom-left 400x112 x=500"><Shape/>
      <AnimatedButton clickLoading="true" loadingMask="wait"/>
      <Object name="wait" active="false"/>
    </Object>)");
  AnimatedButton& first = Watch("first");
  first.SetInteractable(false);
  Tap(First);
  EXPECT_EQ(clicks, 0);
  // Disabling replaces the button's color style and the label's face with "stone"; enabling must
  // bring back the face given in the layout.
  EXPECT_EQ(screen->Find("body")->GetComponent<Shape>()->GetStyle(), "buttonM stone");
  EXPECT_EQ(screen->Find("label")->GetComponent<Text>()->GetFace(), "stone");
  first.SetInteractable(true);
  EXPECT_EQ(screen->Find("body")->GetComponent<Shape>()->GetStyle(), "buttonM grass");

  AnimatedButton& second = Watch("second");
  // The button stays enabled here; it is the open mask that stops the tap until it is closed.
  second.ShowLoadingMask();
  Tap(Second);
  EXPECT_EQ(clicks, 0);
  second.CloseLoadingMask();
  Tap(Second);
  EXPECT_EQ(clicks, 1);
}

TEST_F(AnimatedButtonTest, LongPressButtonReportsStartAndEndOnce) {
  Show(R"(<Object name="first" rect="bottom-left 400x112"><Shape/><LongClickButton/></Object>)");
  LongClickButton& button = Find<LongClickButton>("first");
  button.onLongClick += Bind<&AnimatedButtonTest::CountLong>(this);
  // In this test clicks counts the ends of long presses. Holding for a second reports one start,
  // with no repeats, and the short tap afterwards reports neither start nor end.
  button.exitLongClick += Bind<&AnimatedButtonTest::Count>(this);
  Press(First);
  Run(1);
  EXPECT_EQ(longClicks, 1);
  EXPECT_TRUE(button.IsPressed());
  Release(First);
  Tap(First);
  EXPECT_EQ(longClicks, 1);
  EXPECT_EQ(clicks, 1);
}

TEST_F(AnimatedButtonTest, PlainButtonsCanScaleWhenPressed) {
  Show(R"(
    <Object name="small" rect="bottom-left 400x112 y=44"><Shape/><Button/><ButtonDownEffect/></Object>
    <Object name="large" rect="bottom-left 400x112 x=500 y=44"><Shape/><Button/><ButtonDownEffect isZoomIn="true"/></Object>
    <Object name="last" rect="top-left 10x10"/>)");
  // The effect works beside a plain Button. It shrinks to 0.9 by default and grows to 1.5 with
  // isZoomIn, and it must recover even if the finger is lifted elsewhere.
  const SceneObject &small = Find<ButtonDownEffect>("small").GetObject(),
                    &large = Find<ButtonDownEffect>("large").GetObject();
  Press(First);
  Run(0.2);
  EXPECT_FLOAT_EQ(small.GetTransform().GetLocalScale().x, 0.9f);
  Release({300, 900});  // somewhere else
  Run(0.2);
  EXPECT_FLOAT_EQ(small.GetTransform().GetLocalScale().x, 1);
  Press(Second);
  Run(0.2);
  EXPECT_FLOAT_EQ(large.GetTransform().GetLocalScale().x, 1.5f);
  // The grown button moves behind its siblings in the child order so that it is drawn over them.
  // The object "last" is there to make this move visible to the test.
  EXPECT_EQ(large.GetParent()->GetChildren().back(), &large);
  Release(Second);
}

}  // namespace
}  // namespace racer::ui
