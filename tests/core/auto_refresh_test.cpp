/*
 * Checks that AutoRefresh gathers changes into one redraw after the frame, and that it waits while
 * the screen is touched or hidden. Happen triggers both followed sources, RunFrames gives the
 * redraw its chance, and TakeShown reads the count and resets it.
 */
#include "core/events/auto_refresh.h"

#include "engine/input/input.h"
#include "engine/ui/canvas_group.h"
#include "support/player_test.h"

namespace racer::core {
namespace {

struct EventWindChanged {};

class AutoRefreshTest : public test::PlayerTest {
 protected:
  AutoRefreshTest() {
    refresh.Follow<EventWindChanged>(screen, [this] { ++shown; });
    refresh.Follow(turned);
  }
  void Happen() {
    Bus().Publish(EventWindChanged{});
    turned.Raise(3, "west");
  }
  // Returns how often the screen was redrawn since the last call.
  int TakeShown() { return std::exchange(shown, 0); }

  engine::Component& screen =
      engine::SceneObject::Create("screen").AddComponent<engine::CanvasGroup>();
  engine::Event<int, const std::string&> turned;
  // Declared after the screen and the event that it follows, so that it is destroyed before the
  // event.
  AutoRefresh refresh;
  int shown = 0;
};

TEST_F(AutoRefreshTest, RedrawsOnceAfterFrameWithChanges) {
  Happen(), Happen();
  EXPECT_EQ(TakeShown(), 0);
  RunFrames(5);
  EXPECT_EQ(TakeShown(), 1);
  // This event and the next cause a redraw without being followed explicitly. The frames between
  // them keep the two redraws apart.
  Bus().Publish(EventStateReceived{});
  RunFrames(2);
  Bus().Publish(EventChangeLang{});
  RunFrames(2);
  EXPECT_EQ(TakeShown(), 2);
}

TEST_F(AutoRefreshTest, RedrawWaitsWhileScreenIsTouchedOrHidden) {
  engine::Input::FeedTouch(0, engine::TouchPhase::Began, {5, 5});
  RunFrames(1);
  Happen();
  RunFrames(20);
  EXPECT_EQ(TakeShown(), 0);
  engine::Input::FeedTouch(0, engine::TouchPhase::Ended, {5, 5});
  RunFrames(2);
  EXPECT_EQ(TakeShown(), 1);

  screen.GetObject().SetActive(false);
  Happen();
  RunFrames(3);
  EXPECT_EQ(TakeShown(), 0);
  screen.GetObject().SetActive(true);
  RunFrames(2);
  EXPECT_EQ(TakeShown(), 1);

  Happen();
  // The pending redraw must be dropped, as its screen no longer exists.
  engine::Destroy(&screen.GetObject());
  RunFrames(3);
  EXPECT_EQ(TakeShown(), 0);
}

}  // namespace
}  // namespace racer::core
