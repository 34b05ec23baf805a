/*
 * Tests the standard widgets by touching them the way a player does. Each test shows a piece of
 * markup, connects a widget's event to the fixture, performs taps or drags, and compares the
 * recorded values. `ScrollViewTest` has its own fixture and reads the position of the content
 * instead of events. Coordinates are canvas units from the lower left corner.
 */
#include <gmock/gmock.h>

#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/widgets/button.h"
#include "engine/widgets/dropdown.h"
#include "engine/widgets/joystick.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/slider.h"
#include "support/widget_test.h"

namespace racer::engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Callbacks of different types end up in one list of floats. They are public because the tests are
// derived classes, which could not form a pointer such as `&WidgetsTest::Record` to a protected
// member.
class WidgetsTest : public test::WidgetTest {
 public:
  void Record() { received.push_back(1); }
  void RecordFlag(bool value) { received.push_back(value ? 1 : 0); }
  void RecordNumber(float value) { received.push_back(value); }
  void RecordChoice(int value) { received.push_back(static_cast<float>(value)); }
  // Empties the list, so a later `IsEmpty` proves that nothing has arrived since.
  std::vector<float> Take() { return std::exchange(received, {}); }

 private:
  std::vector<float> received;
};

TEST_F(WidgetsTest, ButtonsClickUnlessDisabled) {
  Show(R"(<Object name="group"><CanvasGroup/>
            <Object name="button" rect="bottom-left 200x100"><Shape/><Button/></Object>
          </Object>)");
  Button& button = Find<Button>("button");
  button.click += Bind<&WidgetsTest::Record>(this);
  Tap({100, 50});
  EXPECT_THAT(Take(), ElementsAre(1));
  button.interactable = false;
  Tap({100, 50});
  // Enabled again, so that only the group can be the reason why the last tap is ignored.
  button.interactable = true;
  Find<CanvasGroup>("group").isInteractable = false;
  Tap({100, 50});
  EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(WidgetsTest, TapAreaIgnoresTapsUntilPlayerHasNoticedIt) {
  Show(R"(<Object name="area" active="false"><Shape/><TapArea/></Object>)");
  Find<TapArea>("area").click += Bind<&WidgetsTest::Record>(this);
  // The area is not active yet, so this tap cannot click it. It does show that the player was
  // tapping just before the area appeared.
  Tap({100, 50});
  screen->Find("area")->SetActive(true);
  Run(0.3);
  Tap({100, 50});
  // A press that begins too early does not count, even if it is released once the area accepts
  // taps.
  Press({100, 50});
  Run(0.4);
  Release({100, 50});
  EXPECT_THAT(Take(), IsEmpty());
  Tap({100, 50});
  EXPECT_THAT(Take(), ElementsAre(1));
}

TEST_F(WidgetsTest, TapAreaAcceptsQuickTapsOfPlayersWhoWaitedForIt) {
  Show(R"(<Object name="area" active="false"><Shape/><TapArea/></Object>)");
  Find<TapArea>("area").click += Bind<&WidgetsTest::Record>(this);
  // A second without any touch. After it, a tap is accepted at 0.25 seconds, whereas in the test
  // above 0.3 seconds were too early.
  Run(1);
  screen->Find("area")->SetActive(true);
  Run(0.25);
  Tap({100, 50});
  EXPECT_THAT(Take(), ElementsAre(1));
}

TEST_F(WidgetsTest, SwitchSlidesWhenTouchedAndJumpsWhenSet) {
  Show(R"(<Use template="kit/switch" name="switch" rect="bottom-left 168x80" on="true"/>)");
  Switch& toggle = Find<Switch>("switch");
  toggle.changed += Bind<&WidgetsTest::RecordFlag>(this);
  EXPECT_EQ(toggle.slider->GetValue(), 1);
  Tap({100, 50});
  EXPECT_THAT(Take(), ElementsAre(0));
  // The change is reported at once, while the slider is still on its way from 1 to 0.
  EXPECT_GT(toggle.slider->GetValue(), 0);
  Run(0.3);
  EXPECT_EQ(toggle.slider->GetValue(), 0);
  // Sets the slider directly, without sliding and without an event.
  toggle.SetIsOnWithoutNotify(true);
  EXPECT_EQ(toggle.slider->GetValue(), 1);
  EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(WidgetsTest, SliderFollowsTheFingerInItsSteps) {
  Show(
      R"(<Use template="kit/slider" name="slider" rect="bottom-left 464x64" max="4" wholeNumbers="true"/>)");
  Slider& slider = Find<Slider>("slider");
  slider.changed += Bind<&WidgetsTest::RecordNumber>(this);
  // The middle of 464 units is step 2 of 4. At 260 the nearest step is still 2, so nothing is
  // reported.
  Press({232, 32});
  MoveTo({260, 32});
  // The finger may leave the slider while it drags. Near the right end the value becomes 4, and
  // going beyond the end does not change it again.
  MoveTo({440, 300});
  MoveTo({900, 300});
  Release({900, 300});
  EXPECT_THAT(Take(), ElementsAre(2, 4));
  // The value 4 no longer fits, so it becomes the new maximum.
  slider.SetRange(0, 3);
  EXPECT_EQ(slider.GetValue(), 3);
  EXPECT_EQ(slider.GetFraction(), 1);
}

TEST_F(WidgetsTest, DropdownSelectsAndClosesWhenTappedOutside) {
  Show(R"(<Use template="kit/dropdown" name="choice" rect="top-left 400x96"/>)");
  Dropdown& choice = Find<Dropdown>("choice");
  choice.changed += Bind<&WidgetsTest::RecordChoice>(this);
  choice.SetOptions({"English", "Deutsch", "Français"});
  choice.SetValueWithoutNotify(1);
  EXPECT_EQ(choice.caption->GetText(), "Deutsch");
  EXPECT_THAT(Take(), IsEmpty());

  // The field takes up the top 96 units of the screen, from 1824 to 1920.
  Tap({200, 1870});
  ASSERT_TRUE(choice.IsOpen());
  Run(0);
  Tap({900, 100});
  EXPECT_FALSE(choice.IsOpen());

  Tap({200, 1870});
  Run(0);
  // The third option below the field.
  Tap({200, 1920 - 96 - 8 - 16 - 2 * 80 - 40});
  EXPECT_THAT(Take(), ElementsAre(2));
  EXPECT_EQ(choice.caption->GetText(), "Français");
  EXPECT_FALSE(choice.IsOpen());
  // The selected index 2 no longer exists, so the selection returns to the first option.
  choice.SetOptions({"English"});
  EXPECT_EQ(choice.GetValue(), 0);
}

TEST_F(WidgetsTest, JoystickStaysWithinItsRim) {
  Show(R"(<Object name="stick" rect="bottom-left 200x200"><Shape/><Joystick/>
            <Object name="handle" rect="center 80x80"/></Object>)");
  const Joystick& stick = Find<Joystick>("stick");
  // The center is at (100, 100) and the rim 100 units away, so 50 units up give 0.5.
  Press({100, 150});
  EXPECT_FLOAT_EQ(stick.GetVertical(), 0.5f);
  MoveTo({500, 100});
  MoveTo({500, 100});
  EXPECT_NEAR(stick.GetHorizontal(), 1, 0.01);
  // The finger is 400 units from the center, but the handle stops at the rim.
  EXPECT_NEAR(stick.handle->GetAnchoredPosition().x, 100, 1);
  Release({500, 100});
  EXPECT_EQ(stick.GetValue(), Vector2(0));
  EXPECT_EQ(stick.handle->GetAnchoredPosition(), Vector2(0));
}

class ScrollViewTest : public test::WidgetTest {
 protected:
  // The content is 2000 high in a view of 600, which leaves 1400 units to scroll.
  ScrollViewTest() {
    Show(R"(<Object name="view" rect="bottom-left 400x600"><Shape/><ScrollView/>
              <Object name="content" rect="top-stretch 2000"/></Object>)");
    view = &Find<ScrollView>("view");
  }
  // Is 0 at the top of the content and grows as the content moves up. Negative values mean that it
  // is pulled beyond its start.
  float GetY() const { return view->content->GetAnchoredPosition().y; }
  void Drag(float from, float to) {
    Press({200, from});
    const float step = (to - from) / 5;
    for (int i = 1; i <= 5; ++i) MoveTo({200, from + step * i});
  }

  Ref<ScrollView> view;
};

TEST_F(ScrollViewTest, ContentFollowsFingerWithInertia) {
  Drag(100, 300);
  // The distance before the drag was recognized is not lost.
  EXPECT_NEAR(GetY(), 160, 45);
  const float released = GetY();
  Release({200, 300});
  Run(0.2);
  EXPECT_GT(GetY(), released + 50);
  // A touch stops the scrolling.
  Press({200, 100});
  const float stopped = GetY();
  Run(0.2);
  EXPECT_EQ(GetY(), stopped);
}

TEST_F(ScrollViewTest, StretchesAtItsEndsAndSpringsBack) {
  Drag(500, 100);
  EXPECT_LT(GetY(), -50);
  // The content lags behind a finger that moves 400 units, because it resists being pulled past
  // its end.
  EXPECT_GT(GetY(), -300);
  EXPECT_LT(view->GetOvershoot().y, -50);
  Release({200, 100});
  Run(1.5);
  EXPECT_NEAR(GetY(), 0, 1);
  view->elastic = false;
  // Without elasticity the content stops at its edge even while the finger drags on.
  Drag(500, 100);
  EXPECT_NEAR(GetY(), 0, 0.01);
}

TEST_F(ScrollViewTest, PositionsAreFractionsFromTheBottom) {
  EXPECT_EQ(view->GetVerticalPosition(), 1);
  view->SetVerticalPosition(0);
  EXPECT_EQ(GetY(), 1400);
  view->SetVerticalPosition(0.5f);
  EXPECT_EQ(GetY(), 700);
  Input::FeedHover({200, 300});
  Input::FeedScroll({0, -1});
  Run(0);
  // One notch of the wheel moves the content by 120 units, from 700 to 820.
  EXPECT_EQ(GetY(), 820);
}

}  // namespace
}  // namespace racer::engine
