/*
 * Plays the guides that lead a new player through the game, with real taps on a small test screen
 * and a simulated server that stores progress. A guide is a numbered sequence whose steps must be
 * triggered in order. A step either points at a button and blocks touches elsewhere, or shows text
 * that any tap dismisses; completing it runs a callback that may trigger the next. One guide runs
 * at a time, and InterruptGuides makes room for another once nothing is shown.
 */
#include <boost/json.hpp>

#include "core/dialog/common_msg_dialog.h"
#include "engine/ui/pointer_events.h"
#include "net/push/receive_push.h"
#include "progression/guide/common_guide_dialog.h"
#include "progression/guide/game_introduction_dialog.h"
#include "progression/guide/guide_manager.h"
#include "progression/guide/guide_util.h"
#include "progression/guide/text_placement.h"
#include "progression/tasks/task_manager.h"
#include "proto/message_json.h"
#include "race/flow/race_results.h"
#include "server/player_data.h"
#include "support/served_player_test.h"
#include "ui/widgets/animated_button.h"

namespace racer::progression {
namespace {

using engine::Vector2;
using net::GuidePipelineType;

// A player after the first race, and a screen with the buttons that guides point at.
class GuideTest : public test::ServedPlayerTest {
 protected:
  // Race and Go are the centres of the two buttons below: 226 + 148 / 2 = 300 and 900 + 148 / 2 =
  // 974. Elsewhere touches neither.
  static constexpr Vector2 Race{540, 300}, Go{540, 974}, Elsewhere{200, 1700};

  GuideTest() {
    server::ChangePush(GetServerPlayer(), server::Events::GuideSync,
                       [](auto& guides) { FromJson(R"({"guideState": {"2": 1}})", guides); });
    server::ChangePush(GetServerPlayer(), server::Events::TaskSync, [](auto& tasks) {
      tasks.mutable_items(0)->mutable_details(0)->set_status(1);  // done, but not claimed
    });
    Play(0.1);
    Show(R"(<Object name="ground"><Shape/><Button click="ground.Close?"/></Object>
      <Use template="kit/button_l" name="race" rect="bottom 400x148 y=226">
        <GuideClick type="PvpMatch" step="1"/></Use>
      <Use template="kit/button_l" name="go" rect="bottom 400x148 y=900">
        <GuideClick type="PvpMatch" step="5"/></Use>)");
  }

  GuideManager& Guides() { return core::Context::Services<GuideManager>(); }
  bool Trigger(GuidePipelineType type, int step, std::function<void()> complete = nullptr) {
    const bool isAccepted = Guides().Trigger(type, step, std::move(complete));
    Play(0.6);  // until the guide accepts taps
    return isAccepted;
  }
  static bool IsGuideShown() { return core::IsOpen<CommonGuideDialog>(); }
  engine::SceneObject* GetTouched(Vector2 point) { return engine::FindUppermostTouched(point); }
  bool IsTouchBlocked(Vector2 point) {
    const engine::SceneObject* touched = GetTouched(point);
    // Asks whether the guide's dialog would receive the touch. The dialog is looked up only after
    // it is known to be open, since the result is dereferenced.
    return touched && IsGuideShown() &&
           touched->IsDescendantOf(core::FindOpen<CommonGuideDialog>()->GetObject());
  }
};

TEST_F(GuideTest, StepsAreOrderedAndStoredOnServer) {
  const auto match = GuidePipelineType::PvpMatch;
  EXPECT_FALSE(Trigger(GuidePipelineType::PvpModeCow, 1));  // there is no such guide
  EXPECT_FALSE(Trigger(match, 2));
  EXPECT_FALSE(Trigger(GuidePipelineType::TaskClaim, 1));  // only after PvpMatch
  EXPECT_FALSE(Guides().IsFinished(match));

  ASSERT_TRUE(Trigger(match, 1));
  // A guide counts as finished from its first step on, even while that step is still shown.
  EXPECT_TRUE(Guides().IsFinished(match));
  EXPECT_TRUE(Guides().IsFinished(GuidePipelineType::FirstTimeGaming));
  EXPECT_FALSE(Trigger(GuidePipelineType::IntroductionStarRace, 1));  // one at a time
  Tap(Elsewhere);
  EXPECT_TRUE(IsGuideShown());
  Tap(Race);
  EXPECT_FALSE(IsGuideShown());

  std::vector<int> done;
  const auto note = [&](int step) { return [&done, step] { done.push_back(step); }; };
  // Neither repeating step 1 nor skipping step 2 is accepted.
  EXPECT_FALSE(Trigger(match, 1) || Trigger(match, 3));
  EXPECT_TRUE(Trigger(match, 2, note(2)));
  core::CommonMsgDialogCtx box;
  box.BtnTxtPositive = "OK";
  core::Open<core::CommonMsgDialog>(std::move(box));
  Play(0.5);
  TapOn(*core::FindOpen<core::CommonMsgDialog>(), "positiveBtn");
  EXPECT_TRUE(IsGuideShown()) << "must stay if only the dialog above it is tapped";
  Tap(Elsewhere);
  EXPECT_TRUE(Trigger(match, 3, note(3)));
  Tap(Race);
  // With no button to point at, the step completes at once and runs its callback without showing a
  // guide.
  EXPECT_TRUE(Trigger(match, 4, note(4)));  // its button is not on this screen
  EXPECT_EQ(done, (std::vector<int>{2, 3, 4}));
  EXPECT_FALSE(IsGuideShown());
  EXPECT_EQ(Guides().GetPipelineStep(match), 4);
  // Step 6 is accepted although step 5 was not tapped. The next step of the running guide may
  // always follow, unlike the first step of another guide.
  EXPECT_TRUE(Trigger(match, 5) && Trigger(match, 6));
  EXPECT_FALSE(Trigger(match, 1));
  EXPECT_TRUE(Trigger(GuidePipelineType::TaskClaim, 1));
  EXPECT_EQ(ToJson(server::GetPush(GetServerPlayer(), server::Events::GuideSync)),
            R"({"guideState":{"2":1,"8":6,"9":1}})");
}

// A step that was completed is never repeated, because it may lead nowhere.
TEST_F(GuideTest, ContinuesWherePlayerLeft) {
  const auto match = GuidePipelineType::PvpMatch;
  ASSERT_TRUE(Trigger(match, 1));
  Tap(Race);
  ASSERT_TRUE(Trigger(match, 2));
  // Closes step 2 unread, so it does not count as completed and is shown again later. Step 1 was
  // tapped and is not.
  core::Dialog<>::CloseAllDialogs();
  Play(0.1);
  Guides().InterruptGuides();
  Trigger(match, 1);
  EXPECT_FALSE(IsGuideShown());
  EXPECT_TRUE(Trigger(GuidePipelineType::IntroductionStarRace, 1)) << "must not be blocked";
  core::Close<GameIntroductionDialog>();

  std::vector<int> done;
  const auto start = [&] {
    return Trigger(match, 2, [&] {
      done.push_back(2);
      Trigger(match, 3, [&] { done.push_back(3); });
    });
  };
  EXPECT_TRUE(start());
  EXPECT_TRUE(IsGuideShown() && done.empty()) << "the player has not read this step";
  Tap(Elsewhere);
  EXPECT_EQ(done, std::vector{2});
  core::Dialog<>::CloseAllDialogs();
  Play(0.1);
  Guides().InterruptGuides();
  // Step 2 was read before, so its callback runs immediately and opens step 3, which was closed
  // unread. That is why 2 is noted twice before any tap.
  EXPECT_TRUE(start());
  EXPECT_EQ(done, (std::vector{2, 2}));
  EXPECT_EQ(Guides().GetPipelineStep(match), 3);
  Tap(Elsewhere);
  EXPECT_EQ(done, (std::vector{2, 2, 3}));
}

// The guide about the whistle interrupts the one that led into the race. Both end at the result.
TEST_F(GuideTest, ResultOfFirstRaceShowsOneGuide) {
  const auto match = GuidePipelineType::PvpMatch;
  for (const int step : {1, 2, 3, 4, 5}) {
    ASSERT_TRUE(Trigger(match, step));
    // Steps 1 and 5 point at buttons and need a tap there. Step 4 shows nothing, and the others
    // take a tap anywhere.
    if (IsGuideShown()) Tap(step == 1 ? Race : step == 5 ? Go : Elsewhere);
    EXPECT_FALSE(IsGuideShown()) << step;
  }
  Guides().InterruptGuides();
  ASSERT_TRUE(Trigger(GuidePipelineType::FirstTimeOperate, 1));
  // The room must match the one in the push below, so that the result belongs to this player's
  // race.
  race::RaceResults::OnRoomFound("r9");
  net::ReceivePush("game.pvp.finish",
                   R"({"pvpFinish": {"RoomSeat": "r9", "allRankResult": {"4": {"rank": 1}}}})");
  core::Context::Services<race::RaceResults>().ShowUnseen();
  EXPECT_TRUE(IsGuideShown());
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 2);  // with the result
}

TEST_F(GuideTest, BlocksTouchesOnlyWhileItsButtonWorks) {
  ASSERT_TRUE(Trigger(GuidePipelineType::PvpMatch, 1));
  engine::SceneObject& button = *screen->Find("race");
  // The guide notices changes to its button while the game runs, so some time has to pass before
  // each check.
  const auto expectLocked = [&](bool isLocked) {
    Run(0.1);
    EXPECT_EQ(IsTouchBlocked(Elsewhere), isLocked);
  };
  expectLocked(true);
  EXPECT_FALSE(IsTouchBlocked(Race));
  button.SetActive(false);
  expectLocked(false);
  button.SetActive(true);
  expectLocked(true);
  button.GetComponent<ui::AnimatedButton>()->SetInteractable(false);
  expectLocked(false);
  button.GetComponent<ui::AnimatedButton>()->SetInteractable(true);
  core::Open<core::CommonMsgDialog>(core::CommonMsgDialogCtx());
  expectLocked(false);
  // While another dialog covers the screen, the button must not keep a canvas of its own, which
  // could lift it above that dialog.
  EXPECT_EQ(button.Find("body")->GetComponent<engine::Canvas>(), nullptr);
  core::Close<core::CommonMsgDialog>();
  expectLocked(true);

  Guides().InterruptGuides();  // does nothing while a guide is shown
  EXPECT_EQ(Guides().GetPipelineStep(GuidePipelineType::PvpMatch), 1);
  engine::Destroy(&button);
  Run(0.1);
  EXPECT_FALSE(IsGuideShown());
  // Destroying the button closes the dialog but leaves the guide in progress. Only the
  // interruption that follows lets another one start.
  EXPECT_FALSE(Trigger(GuidePipelineType::TaskClaim, 1));
  Guides().InterruptGuides();
  const auto prizes = std::exchange(core::Context::Services<TaskManager>().GroupDict, {});
  EXPECT_FALSE(Trigger(GuidePipelineType::TaskClaim, 1))
      << "must not start without a task to claim";
  core::Context::Services<TaskManager>().GroupDict = prizes;
  EXPECT_TRUE(Trigger(GuidePipelineType::TaskClaim, 1));
}

TEST_F(GuideTest, WaitsUntilButtonHasPoppedUp) {
  Show(R"(<Use template="capture/capture_btn" name="draw"/>)");
  engine::Transform& face = screen->Find("draw")->Find("content")->GetTransform();
  // At scale 0 the button is there but invisible, and blocking touches now would leave the player
  // nothing to tap.
  face.SetLocalScale(0);
  GuideUtil::ShowGuideDialog(CommonGuideClick::GetClick(GuidePipelineType::AthleteRec, 3), {}, {});
  Play(0.6);
  EXPECT_FALSE(IsTouchBlocked(Elsewhere));
  face.SetLocalScale(1);
  Play(0.6);
  EXPECT_TRUE(IsTouchBlocked(Elsewhere));
}

// As in a double tap on the button that opens the guide.
TEST_F(GuideTest, SecondTapDoesNotSkipText) {
  bool isDone = false;
  const auto done = [&] { isDone = true; };
  const std::function<void()> guides[] = {
      [&] {
        GuideUtil::ShowGuideDialog("Read me", {0, 100}, done);
      },
      [&] {
        CommonGuideDialogContext context;
        context.GuideText = "Tap here";
        GuideUtil::ShowGuideDialog(CommonGuideClick::GetClick(GuidePipelineType::PvpMatch, 5),
                                   std::move(context), done);
      }};
  for (const auto& show : guides) {
    isDone = false;
    // The finger goes down before the guide opens and up afterwards. That release and the taps
    // after about 0.15 and 0.3 seconds must not count, nor the press at 0.3 that is released at
    // 0.7, because it began too early. Only the last tap is a deliberate one.
    Press(Go);
    show();
    Run(0);
    Release(Go);
    for (int i = 0; i < 2; ++i) {
      Run(0.15);
      Tap(Go);
    }
    Press(Go);
    Run(0.4);
    Release(Go);
    EXPECT_FALSE(isDone);
    Tap(Go);
    EXPECT_TRUE(isDone);
  }
}

TEST_F(GuideTest, TextWithoutTargetIsOnTop) {
  core::Open<core::CommonMsgDialog>(core::CommonMsgDialogCtx());
  // Raises the other dialog's order, so that the guide passes only if it places itself above
  // whatever is open.
  core::Dialog<>::GetTop()->GetCanvas().SetOrder(150);
  bool isRead = false;
  GuideUtil::ShowGuideDialog("Read me", {0, 100}, [&] { isRead = true; });
  Play(0.6);
  EXPECT_TRUE(IsTouchBlocked(Elsewhere));
  Tap(Elsewhere);
  EXPECT_TRUE(isRead);
}

// On a screen of 1000x1000, with the coach above the left end of the text.
TEST(TextPlacementTest, TextHidesAsLittleAsPossible) {
  const struct {
    const char* name;
    Vector2 wanted;
    std::vector<engine::Rect> subjects;
    Vector2 place;
  } cases[] = {
      {"nothing to avoid", {0, 0}, {}, {0, 0}},
      {"outside", {900, -900}, {}, {300, -440}},
      {"closest side", {0, -40}, {{-50, -50, 100, 100}}, {0, -140}},
      {"coach would hide it", {0, -40}, {{-200, -50, 100, 100}}, {0, 140}},
      {"room only beside it", {0, 0}, {{-500, -500, 450, 1000}}, {300, 0}},
      {"no room", {0, 0}, {{-500, -300, 1000, 800}}, {0, -440}},
  };
  for (const auto& one : cases) {
    // The limits keep text and coach 10 units inside the screen: 340 + 150 = 490 at the top, -440
    // - 50 = -490 at the bottom. From -40, moving down to -140 leaves a gap of 40 below the
    // subject. If the coach would cover the subject there, 140 above it is the nearest free place.
    // With no room, the lowest place overlaps by 10 only.
    const TextPlacement text{.low = {-300, -440},
                             .high = {300, 340},
                             .parts = {{-200, -50, 400, 100}, {-200, 50, 100, 100}},
                             .subjects = one.subjects};
    EXPECT_EQ(text.FindPlace(one.wanted), one.place) << one.name;
    // The string_view makes this compare the characters and not two pointers.
    EXPECT_EQ(text.IsFree(one.place), one.name != std::string_view("no room")) << one.name;
  }
}

TEST_F(GuideTest, IntroductionsStayUntilAllIsShown) {
  ASSERT_TRUE(Trigger(GuidePipelineType::IntroductionStarRace, 1));
  EXPECT_FALSE(Trigger(GuidePipelineType::IntroductionStarRace, 1));
  auto* const pages = core::FindOpen<GameIntroductionDialog>();
  ASSERT_TRUE(pages);
  Play(1.5);
  // After 1.5 seconds the pages are not complete, so the tap is ignored. One second later the
  // rewards are there and the same tap closes the dialog.
  Tap(Elsewhere);
  EXPECT_TRUE(core::IsOpen<GameIntroductionDialog>());
  Play(1);
  EXPECT_TRUE(pages->GetObject().Find("intro_win_rewards(Clone)"));
  Tap(Elsewhere);
  EXPECT_FALSE(core::IsOpen<GameIntroductionDialog>());
}

}  // namespace
}  // namespace racer::progression
