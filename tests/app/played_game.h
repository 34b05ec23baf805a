/*
 * Provides the fixture for tests that play the complete game by touch against a local server. The
 * constructor brings the player to a home screen without dialogs. From there, tests wait with
 * RunFor and Await, which count time in frames of 1/60 second, and act with Tap, which waits for a
 * named touch point first. ComesHome combines these to leave whatever screen or race the game is
 * in.
 */
#pragma once

#include "app/sample_player.h"
#include "app/touch_points.h"
#include "core/dialog/dialog.h"
#include "core/dialog/samples.h"
#include "engine/input/input.h"
#include "net/ws/ws_client.h"
#include "race/flow/game_flow_manager.h"
#include "support/game_test.h"
#include "ui/home/home_ui.h"

namespace racer::app {

// The whole game, played by touch. The player has played for some weeks, and is home.
class PlayedGameTest : public test::GameTest {
 protected:
  explicit PlayedGameTest(PreparePlayer welcome = &MakeSamplePlayer)
      : GameTest(std::move(welcome)) {
    server->StepRaces();
    engine::Scene::Instance().Load("First");
    // Only records a failure, because fatal assertions cannot be used in a constructor.
    EXPECT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
    RunFor(1.5);
    core::Dialog<>::CloseAllDialogs();
    RunFor(0.5);
  }
  // Runs frames, and gives the server time to answer.
  void RunFor(double seconds) {
    // Any positive time runs at least one frame; zero or less runs none.
    for (; seconds > 0; seconds -= 1.0 / 60) {
      test::WaitForOtherThreads(std::chrono::microseconds(700));
      RunFrames(1);
    }
  }
  template <class Condition>
  bool Await(Condition&& condition, double seconds = 400) {
    // Checks before each frame and once more at the end, so the condition is evaluated again after
    // it has held and must tolerate that. RunFor(0.001) is one frame.
    for (; seconds > 0 && !condition(); seconds -= 1.0 / 60) RunFor(0.001);
    return condition();
  }
  void Tap(std::string_view name) {
    std::optional<engine::Vector2> place;
    // The assertion returns on a timeout, so the empty place is never dereferenced.
    ASSERT_TRUE(Await([&] { return (place = FindTouchPoint(name)).has_value(); }, 5)) << name;
    TapAt(*place);
  }
  void TapAt(engine::Vector2 place) {
    engine::Input::FeedTouch(0, engine::TouchPhase::Began, place);
    // The frame in between lets the game see the touch begin before it ends.
    RunFrames(1);
    engine::Input::FeedTouch(0, engine::TouchPhase::Ended, place);
    RunFor(0.6);
  }
  // Goes home with the back key, and taps only the buttons of message boxes and race results.
  bool ComesHome() {
    return Await(
        [&, frame = 0]() mutable {
          server->StepRaces();
          const bool isThere = IsHome() && ui::HomeUI::InsHome() && IsConnected() &&
                               ui::HomeUI::InsHome()->OnShowing() && !core::Dialog<>::IsAnyOpen() &&
                               !race::GameFlowManager::Instance().GamePipeline &&
                               FindTouchPoint("HomePvp");
          // Acts on one check in 60, about once a second, so that a screen can react before the
          // next tap or back key.
          if (isThere || ++frame % 60 != 0) return isThere;
          for (const char* next : {"CommonMsgDialog/positiveBtn", "continueCanvas", "finish_view",
                                   "completePanel/next"}) {
            if (!FindTouchPoint(next)) continue;
            Tap(next);
            return false;
          }
          core::Dialog<>::ProcessEscapeRequest();
          return false;
        },
        400);
  }
  static void OpenSample(std::string_view dialog) {
    // Opens the first sample of that name, and does nothing if there is none.
    for (const core::DialogSample& sample : core::GetDialogSamples()) {
      if (sample.dialog == dialog) return sample.open();
    }
  }
  static bool IsConnected() { return net::WsClient::Instance().IsConnected(); }
};

}  // namespace racer::app
