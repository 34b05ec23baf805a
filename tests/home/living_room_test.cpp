/*
 * Tests the room of the player's home in the running game: athletes, furniture, signs, the camera
 * and visits. The fixture loads the game and waits until the fox is complete. The tests then move
 * the fox to a known place, touch points of the room through the scene camera, and let the game
 * run. They check both the objects in the scene and the home's data, since the two have to agree.
 * Many publish EventHubReload to replace the home in the middle of an action, which must leave
 * nothing half done.
 */
#include "app/screen_faults.h"
#include "core/dialog/dialog.h"
#include "core/events/launch_events.h"
#include "core/kits/time_kit.h"
#include "core/services/context.h"
#include "economy/gifts/offline_res_control.h"
#include "engine/animation/animator.h"
#include "engine/data/localisation.h"
#include "engine/input/input.h"
#include "engine/navigation/walk_surface.h"
#include "engine/render/camera.h"
#include "engine/ui/pointer_events.h"
#include "home/hub/hub_manager.h"
#include "home/room/hub_playable.h"
#include "home/room/layout_ath_list_dialog.h"
#include "home/room/sub_scene_home_hub.h"
#include "home/visits/visitor_home_info_dialog.h"
#include "net/push/receive_push.h"
#include "progression/tasks/tasks_screens.h"
#include "progression/unlock/unlock_events.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/sample_roster.h"
#include "roster/model/soldier_run_base.h"
#include "support/game_test.h"
#include "ui/home/home_ui.h"

namespace racer::home {

using ui::HomeUI;

namespace {

using engine::Input;
using engine::TouchPhase;
using engine::Vector3;

constexpr int Fox = 103, Bench = 334, Fridge = 434;

// Tests a new player's home by touch.
class LivingRoomTest : public test::GameTest {
 protected:
  LivingRoomTest() {
    engine::Scene::Instance().Load("First");
    ComeHome();
  }
  // A separate function, because ASSERT_TRUE returns from the function that contains it and
  // therefore can't be used in a constructor.
  void ComeHome() {
    ASSERT_TRUE(WaitFor([] { return IsHome() && HomeUI::InsHome() && FindFox(); }));
    bool isThere = false;
    // The fox can be found before it is complete, so finding it is not enough. The tests need its
    // content to touch and measure it.
    FindFox()->CallOnCreateComplete([&] { isThere = true; });
    ASSERT_TRUE(WaitFor([&] { return isThere; }));
    Run(2);  // until the splash screen is gone
    // A dialog that has opened at the start would otherwise lie over the room when a test touches
    // it.
    core::Dialog<>::CloseAllDialogs();
  }
  // Waits until the server has received all changes, then launches the game again.
  void Relaunch() {
    SyncWithServer(0);
    core::Bus().Publish(core::EventReLaunch{});
    // Lets the new launch begin. Otherwise the old room, which still has a home and a fox, could
    // meet the first condition of ComeHome.
    RunFrames(2);
    ComeHome();
  }
  template <class T>
  static T* Find() {
    return ui::SceneMag::Instance().GetCurrent()->GetComponentInChildren<T>();
  }
  // The result is null while there is no fox. A reload can replace the fox, so the tests search
  // again afterwards instead of keeping the pointer.
  static HubInteractAthlete* FindFox() { return Find<HubInteractAthlete>(); }
  // The name must be that of a piece under interactRoot, because neither search is checked for
  // null.
  static engine::Transform& FindThing(std::string_view name) {
    return ui::SceneMag::Instance().GetCurrent()->Find("interactRoot")->Find(name)->GetTransform();
  }
  // This is the player's own home, even while the room shows another player's.
  static const HubData& GetHome() { return *core::Context::Services<HubManager>().HubData; }
  // Makes another player's home, in which the fox lives.
  static std::shared_ptr<HubDataGuest> MakeOtherHome(int furniture) {
    auto home = std::make_shared<HubDataGuest>();
    home->ModeType = HubModeType::GuestMode;
    home->AthleteLayout = {Fox};
    // The athlete's data has to be in the home itself, because a visited home drops athletes that
    // it has no data for.
    home->AthleteInfoDict[Fox] = core::Context::Services<roster::Athlete>().Find(Fox);
    home->UnlockedInteract = {furniture};
    return home;
  }

  // Turns a place in the room into a point on the screen with the camera as it stands now, so the
  // same place can be touched after the camera has moved. The two frames let the game handle this
  // phase before the next one is fed.
  void Touch(TouchPhase phase, Vector3 place) {
    const Vector3 point = SubSceneHomeHub::Instance()->GetSceneCamera()->WorldToScreen(place);
    Input::FeedTouch(0, phase, {point.x, point.y});
    RunFrames(2);
  }
  void Tap(Vector3 place) {
    Touch(TouchPhase::Began, place);
    Touch(TouchPhase::Ended, place);
  }
  // Moves in two steps, so the game sees the finger on its way and not only at the target.
  void Drag(Vector3 from, Vector3 to) {
    Touch(TouchPhase::Began, from);
    Touch(TouchPhase::Moved, (from + to) / 2.0f);
    Touch(TouchPhase::Moved, to);
    Touch(TouchPhase::Ended, to);
  }
};

constexpr Vector3 Middle{0, 0.8f, 0};  // of an athlete, relative to its feet

TEST_F(LivingRoomTest, AthletePlaysWhereDroppedEvenAfterRestart) {
  // The fox is put at the origin, so that Middle, which is relative to its feet, is also the place
  // to touch.
  FindFox()->GetTransform().SetPosition({0, 0, 0});
  Drag(Middle, FindThing("Bench").GetPosition());
  EXPECT_EQ(GetHome().AthletePlayDict.at(Fox).InteractId, Bench);
  Run(1);
  const Vector3 place = FindThing("Bench").GetObject().Find("Play0")->GetTransform().GetPosition();
  // One second after the drop, the visible content has arrived at the place named Play0. The check
  // after 30 more seconds looks at the athlete's own transform.
  EXPECT_LT(glm::distance(FindFox()->GetContent().GetPosition(), place), 0.01f);
  Run(30);  // it stays
  EXPECT_LT(glm::distance(FindFox()->GetTransform().GetPosition(), place), 0.01f);

  Relaunch();
  // The position was copied before the relaunch, so it can be compared with the new scene. The fox
  // must be at the bench right away instead of walking there.
  EXPECT_LT(glm::distance(FindFox()->GetTransform().GetPosition(), place), 0.01f);

  // If it is dropped where it can't stay, it returns to the floor beside the bench.
  Drag(place + Middle * 0.5f, FindThing("Fridge").GetPosition());
  EXPECT_TRUE(GetHome().AthletePlayDict.empty());
  // A height near 0 shows that the fox is back on the floor and not left at the height of the
  // bench.
  EXPECT_LT(FindFox()->GetTransform().GetPosition().y, 0.1f);
}

TEST_F(LivingRoomTest, AthleteStandsStraightAfterShortestPlay) {
  HubInteractAthlete& fox = *FindFox();
  fox.GetTransform().SetPosition({0, 0, 0});
  // Turned by 90 degrees, so that the fox has to turn when it is dropped at the bench.
  fox.GetTransform().SetEuler({0, 90, 0});
  Drag(Middle, FindThing("Bench").GetPosition());
  // Picked up again while it still turns to its place.
  Drag(fox.GetTransform().GetPosition() + Middle * 0.5f, {0, 0, 0});
  EXPECT_TRUE(GetHome().AthletePlayDict.empty());
  // The interrupted turn must not leave a rest in the content, which would keep the fox at an
  // angle to its own transform.
  EXPECT_NEAR(fox.GetContent().GetLocalEuler().y, 0, 0.1f);
}

TEST_F(LivingRoomTest, BarbellMovesBetweenMatAndHands) {
  auto& mat = *FindThing("Barbell").GetObject().GetComponent<HubElementPlayable>();
  // Switched on by hand, so the test does not depend on whether a new player has the mat.
  mat.GetObject().SetActive(true);
  const engine::SceneObject& onTheMat = mat.GetRestingToy().GetObject();
  HubInteractAthlete& fox = *FindFox();
  // The barbell on the mat and the one in the hands are separate objects, and one of them has to
  // be visible at a time. The emptiness check comes first, because back() needs at least one
  // child.
  const auto isInHands = [&] {
    const auto& held = fox.GetRunBase().barbell->GetChildren();
    return !held.empty() && held.back()->IsActive();
  };
  // Brings the fox into the play state before it begins. After half a second, the barbell must
  // still be on the mat.
  const auto play = [&](auto begin) {
    HubAthleteAI::EnterPlay(fox.AIData);
    begin(fox, mat, 0);
    Run(0.5);
    EXPECT_TRUE(onTheMat.IsActive() && !isInHands());
  };
  const auto leave = [&] {
    HubPlayable::Exit(fox, mat);
    RunFrames(2);
    EXPECT_TRUE(onTheMat.IsActive() && !isInHands());
  };
  // Both ways to begin are tested twice: once left after 0.5 seconds, before the barbell changes
  // places, and once after 0.5 + 0.7 = 1.2 seconds, when it is in the hands. Either way, leaving
  // has to put it back.
  for (const auto begin : {&HubPlayable::Enter, &HubPlayable::Apply}) {
    play(begin);  // dropped there, or there from the start
    leave();      // before it has picked up the barbell
    play(begin);
    Run(0.7);
    EXPECT_TRUE(!onTheMat.IsActive() && isInHands());
    leave();
  }
}

TEST_F(LivingRoomTest, BarbellIsBackOnMatInNextHome) {
  constexpr int Barbell = 134;
  const auto home = MakeOtherHome(Barbell);
  home->AthletePlayDict[Fox] = {Fox, 0, Barbell};
  // Shows the home again, waits until the fox has had time to pick up the barbell, and looks up
  // the mat anew.
  const auto isOnMat = [&] {
    core::Bus().Publish(EventHubReload{home});
    Run(2);
    const auto* mat = FindThing("Barbell").GetObject().GetComponent<HubElementPlayable>();
    return mat->GetRestingToy().GetObject().IsActive();
  };
  EXPECT_FALSE(isOnMat());
  // The lambda holds the same home, so the next reload shows it without an athlete at the mat.
  home->AthletePlayDict.clear();
  EXPECT_TRUE(isOnMat());
}

TEST_F(LivingRoomTest, TreadmillRunsOnAfterRoomWasHidden) {
  constexpr int Treadmill = 1634;
  const auto home = MakeOtherHome(Treadmill);
  home->AthletePlayDict[Fox] = {Fox, 0, Treadmill};
  core::Bus().Publish(EventHubReload{home});
  Run(1);
  // Hiding and showing the room must not leave the belt in another state, because the fox is still
  // running on it.
  SubSceneHomeHub::Instance()->DeactivateScene();
  RunFrames(2);
  SubSceneHomeHub::Instance()->ActivateScene();
  RunFrames(2);
  const auto* belt = FindThing("Treadmill").GetObject().GetComponentInChildren<engine::Animator>();
  // Must stop the test if there is no state, because the next line reads its name.
  ASSERT_TRUE(belt->GetState());
  EXPECT_EQ(belt->GetState()->name, "Run");
}

TEST_F(LivingRoomTest, PathsAvoidFurnitureAlthoughRoomWasHidden) {
  FindThing("Fridge").SetPosition({0, 0, 0});
  RunFrames(1);  // starts to find the new paths
  // Hides the room while the search for paths is still under way, so the search has to continue or
  // start again later.
  SubSceneHomeHub::Instance()->DeactivateScene();
  RunFrames(2);
  SubSceneHomeHub::Instance()->ActivateScene();
  // The fridge stands at the origin, so there must finally be no walkable point within 0.1 of it.
  // The result may take several frames.
  EXPECT_TRUE(WaitFor([] {
    return !engine::WalkSurface::Current()->FindNearest({0, 0, 0}, 0.1f);
  }));
}

TEST_F(LivingRoomTest, SignOfSelectedDeviceIsHiddenInNextHome) {
  // The fox is moved away, so that the tap reaches the hoop and not the athlete.
  FindFox()->GetTransform().SetPosition({3, 0, 4});
  engine::SceneObject& hoop = FindThing("BasketBall").GetObject();
  hoop.SetActive(true);
  Tap(hoop.GetTransform().GetPosition() + Vector3(0, 1.3f, 0.35f));
  EXPECT_TRUE(hoop.Find("tip")->IsActive());
  core::Bus().Publish(EventHubReload{MakeOtherHome(234)});
  EXPECT_FALSE(hoop.Find("tip")->IsActive());
}

TEST_F(LivingRoomTest, FurnitureIsSelectedByTapThenDragged) {
  FindFox()->GetTransform().SetPosition({3, 0, 4});
  engine::Transform& fridge = FindThing("Fridge");
  // A point on the front of the fridge, 1 above the floor. The position at its feet would be hard
  // to hit.
  const Vector3 start = fridge.GetPosition(), door = start + Vector3(0, 1, 0.4f);
  Drag(door, {1, 0, 0});  // moves the camera only
  EXPECT_EQ(fridge.GetPosition(), start);
  Run(2);
  Tap(door);
  EXPECT_TRUE(fridge.GetObject().Find("selectedMark")->IsActive());
  Drag(door, {1, 0, -1});
  const Vector3 moved = fridge.GetPosition();
  EXPECT_LT(glm::distance(moved, {1, 0, -1}), 0.05f);
  // The saved position has to equal the shown one exactly, since the room is built from it at the
  // next start.
  EXPECT_EQ(GetHome().InteractPosDict.at(Fridge), moved);
  // The bench stands there, so the fridge has to go back to its last valid place and not to where
  // it was at the start.
  Drag(moved + Vector3(0, 1, 0.4f), FindThing("Bench").GetPosition());  // no room there
  EXPECT_EQ(fridge.GetPosition(), moved);
}

// The drag can be interrupted by a call, by another screen that hides the room, by new furniture,
// or by the server, which corrects the home.
TEST_F(LivingRoomTest, InterruptedDragDropsObject) {
  const Vector3 fridgeDoor(0, 1, 0.4f);
  engine::Transform& fridge = FindThing("Fridge");
  const auto hide = [] { SubSceneHomeHub::Instance()->DeactivateScene(); };
  // Each entry ends a drag without the finger being lifted. The test performs all of them first
  // with the fridge and then with the fox.
  const std::pair<const char*, std::function<void()>> ends[] = {
      {"call", [] { Input::CancelTouches(); }},
      {"screen", hide},
      {"furniture",
       [] {
         core::Bus().Publish(progression::EventUnlockModule{
             static_cast<net::ModuleType>(HubDataUtil::ToElementId(HubElementType::ParlourLamp))});
         core::Bus().Publish(ui::EventHubNewElement{});
       }},
      {"correction",
       [] { core::Bus().Publish(EventHubReload{core::Context::Services<HubManager>().HubData}); }}};
  // Grows by 0.15 in each round, giving 0.75, 0.9, 1.05 and 1.2, so a position saved in an earlier
  // round cannot pass for the new one.
  float x = 0.6f;
  for (const auto& [name, end] : ends) {
    SCOPED_TRACE(name);
    FindFox()->GetTransform().SetPosition({3, 0, 4});
    FindFox()->AIData.StateTime = 100;
    Run(0.3);
    Tap(fridge.GetPosition() + fridgeDoor);
    Touch(TouchPhase::Began, fridge.GetPosition() + fridgeDoor);
    x += 0.15f;
    Touch(TouchPhase::Moved, {x, 0, -1});
    // While it is held, only the content of the fridge is lifted. This is how the test knows that
    // the drag has really begun.
    EXPECT_GT(fridge.GetObject().Find("content")->GetTransform().GetLocalPosition().y, 0.5f);
    end();
    RunFrames(4);
    // After a correction, the home that the server sent counts, so the place of the drag need not
    // be kept. The other interruptions have to save it.
    const bool isKept = std::string_view(name) != "correction";
    if (isKept) EXPECT_LT(glm::distance(GetHome().InteractPosDict.at(Fridge), {x, 0, -1}), 0.05f);
    SubSceneHomeHub::Instance()->ActivateScene();
    // The finger is lifted only now, after the drag has already ended. This late end must not move
    // anything.
    Touch(TouchPhase::Ended, {0, 0, 3});
    Run(2);
    // Content that stays lifted or squeezed would show that the interrupted animation was never
    // finished.
    EXPECT_EQ(fridge.GetObject().Find("content")->GetTransform().GetLocalPosition(), Vector3(0));
    EXPECT_NEAR(fridge.GetObject().Find("content")->GetTransform().GetLocalScale().y, 1, 0.01f);

    FindFox()->GetTransform().SetPosition({0, 0, 3});
    Touch(TouchPhase::Began, Vector3(0, 0, 3) + Middle);
    Touch(TouchPhase::Moved, {0.5f, 0, 3});
    // The fox must be in the player's hand before the interruption, or the check that it is
    // released would prove nothing.
    EXPECT_EQ(FindFox()->AIData.AIState, HubAthleteAIState::PlayerInteract);
    end();
    RunFrames(4);
    SubSceneHomeHub::Instance()->ActivateScene();
    Touch(TouchPhase::Ended, {0, 0, 3});
    Run(2);
    EXPECT_NE(FindFox()->AIData.AIState, HubAthleteAIState::PlayerInteract);
    EXPECT_NEAR(FindFox()->GetContent().GetLocalPosition().y, 0, 0.01f);
  }
  // Finally, the player signs out during a drag.
  Tap(fridge.GetPosition() + fridgeDoor);
  Touch(TouchPhase::Began, fridge.GetPosition() + fridgeDoor);
  // No end follows, so the test finishes while the fridge is still held.
  Touch(TouchPhase::Moved, {1, 0, -1});
}

TEST_F(LivingRoomTest, FurnitureShrinksWhenHeldAthleteIsGone) {
  const engine::Transform& bench = FindThing("Bench").GetObject().Find("content")->GetTransform();
  const auto hide = [] { SubSceneHomeHub::Instance()->DeactivateScene(); };
  const auto show = [](std::shared_ptr<HubData> home) {
    core::Bus().Publish(EventHubReload{std::move(home)});
  };
  // Kept as a shared pointer, so the player's own home can be shown again after the visit.
  const auto own = core::Context::Services<HubManager>().HubData;
  const std::pair<const char*, std::function<void()>> ends[] = {
      {"correction", [&] { show(own); }},
      {"visit", [&] { show(MakeOtherHome(Bench)); }},
      {"correction while hidden",
       [&] {
         hide();
         show(own);
       }},
      {"call", [] { Input::CancelTouches(); }}};
  for (const auto& [name, end] : ends) {
    SCOPED_TRACE(name);
    // Each round starts with the fox free and in the player's own home, whatever the round before
    // has left behind.
    own->AthletePlayDict.clear();
    show(own);
    // The reload replaces the athletes, so the fox may be missing for some frames.
    ASSERT_TRUE(WaitFor([] { return FindFox(); }));
    RunFrames(2);
    FindFox()->GetTransform().SetPosition({0, 0, 0});
    Touch(TouchPhase::Began, Middle);
    Touch(TouchPhase::Moved, FindThing("Bench").GetPosition());
    Run(0.4);
    // The bench grows to 1.1 while the fox is held over it. The fox may vanish with the reload,
    // and the bench must shrink even so.
    EXPECT_NEAR(bench.GetLocalScale().y, 1.1f, 0.01f);
    end();
    RunFrames(2);
    SubSceneHomeHub::Instance()->ActivateScene();
    Touch(TouchPhase::Ended, {0, 0, 3});
    Run(1);
    EXPECT_NEAR(bench.GetLocalScale().y, 1, 0.01f);
  }
}

// A tap restarts the animation of an object that is still landing.
TEST_F(LivingRoomTest, ObjectTappedWhileItLandsRestsOnTheFloor) {
  // Lifts the object, holds it for 0.4 seconds and drops it. The tap follows at once, while the
  // content is still in the air, and one second later the content must be at rest in its normal
  // size.
  const auto dropAndTap = [&](Vector3 grip, const engine::Transform& content) {
    Touch(TouchPhase::Began, grip);
    Touch(TouchPhase::Moved, {1, 0, 3});
    Run(0.4);
    Touch(TouchPhase::Ended, {1, 0, 3});
    Tap(content.GetPosition() + Middle);
    Run(1);
    EXPECT_NEAR(content.GetLocalPosition().y, 0, 0.01f);
    EXPECT_NEAR(content.GetLocalScale().y, 1, 0.01f);
  };
  FindFox()->GetTransform().SetPosition({0, 0, 0});
  dropAndTap(Middle, FindFox()->GetContent());
  FindFox()->GetTransform().SetPosition({3, 0, 4});
  const engine::Transform& fridge = FindThing("Fridge");
  const Vector3 door(0, 1, 0.4f);
  // Furniture can be dragged only after a tap has selected it. The fox needs no such tap.
  Tap(fridge.GetPosition() + door);
  dropAndTap(fridge.GetPosition() + door, fridge.GetObject().Find("content")->GetTransform());
}

TEST_F(LivingRoomTest, AthletesFallOverAtTheFifthTap) {
  const auto tap = [&] {
    // Calculated for each tap, because the fox may have moved since the last one.
    const Vector3 place = FindFox()->GetTransform().GetPosition() + Middle;
    Tap(place);
  };
  FindFox()->GetTransform().SetPosition({0, 0, 0});
  FindFox()->AIData.StateTime = 0.5f;
  tap();  // selects it
  // The selecting tap does not count, so these are the five that matter. Even the fifth shows
  // Knock at first, and the fall follows within half a second.
  for (int i = 0; i < 5; ++i) {
    tap();
    EXPECT_EQ(FindFox()->AIData.AIState, HubAthleteAIState::Knock) << i;
  }
  Run(0.5);
  EXPECT_EQ(FindFox()->AIData.AIState, HubAthleteAIState::KnockDown);
  // The count starts again after the fall, so the next one takes five new taps.
  EXPECT_EQ(FindFox()->AIData.KnockCount, 0);
}

TEST_F(LivingRoomTest, TapOnGiftSignDoesNotReachAthleteBehindIt) {
  const Vector3 sign = Find<economy::OfflineResTip>()->GetTransform().GetPosition();
  const Vector3 eye = SubSceneHomeHub::Instance()->GetSceneCamera()->GetTransform().GetPosition();
  // Follows the line from the camera through the sign down to the height of Middle. With the
  // camera at 4 and the sign at 2, the factor is (4 - 0.8) / (4 - 2) = 1.6, and 4 - 2 * 1.6 = 0.8.
  const Vector3 behind = eye + (sign - eye) * ((eye.y - Middle.y) / (eye.y - sign.y));
  FindFox()->GetTransform().SetPosition(behind - Middle);
  Tap(sign);
  EXPECT_FALSE(FindFox()->GetObject().Find("selectedMark")->IsActive());
  // The single open dialog shows that the tap has reached the sign.
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 1);
}

TEST_F(LivingRoomTest, NewFurnitureAppearsPieceByPiece) {
  // Unlocking alone is not enough. The tests publish EventHubNewElement afterwards, which makes
  // the unlocked pieces appear one after the other.
  const auto unlock = [](HubElementType type) {
    const auto module = static_cast<net::ModuleType>(HubDataUtil::ToElementId(type));
    core::Bus().Publish(progression::EventUnlockModule{module});
  };
  const auto isThere = [](std::string_view name) { return FindThing(name).GetObject().IsActive(); };
  unlock(HubElementType::Sofa);
  unlock(HubElementType::ParlourLamp);
  core::Bus().Publish(ui::EventHubNewElement{});
  Run(0.3);
  EXPECT_TRUE(isThere("Sofa") && !isThere("ParlourLamp"));
  // Touches are switched off while the pieces appear.
  EXPECT_FALSE(engine::IsInterfaceInputOn());
  Run(1.3);
  EXPECT_TRUE(isThere("ParlourLamp"));
  Run(3);
  const float lamp = FindThing("ParlourLamp").GetPosition().x;
  const auto getEye = [] {
    return SubSceneHomeHub::Instance()->GetSceneCamera()->GetTransform().GetPosition().x;
  };
  // The product is positive only if the camera and the lamp are on the same side of the center.
  // The limit of 1 also demands that the camera has clearly moved.
  EXPECT_GT(getEye() * lamp, 1) << "the camera must stay at the newest piece";
  HomeUI::InsHome()->ModuleShowImmediately(net::ModuleType::Shop);
  Run(1);
  HomeUI::InsHome()->ModuleShowImmediately(net::ModuleType::Pvp);
  // Going to the shop and on to this module ends the look at the new piece, so the camera is
  // centered again.
  EXPECT_NEAR(getEye(), 0, 0.05f);

  const auto showTasks = [&] {
    core::Open<progression::TaskTabListDialog>();
    Run(0.5);
    core::Dialog<>::CloseAllDialogs();
    Run(0.5);
  };
  const auto showLamp = [&] {
    unlock(HubElementType::ParlourLamp);
    core::Bus().Publish(ui::EventHubNewElement{});
    Run(3);
  };
  showLamp();
  showTasks();
  // Opening and closing another screen also ends the look at the lamp.
  EXPECT_NEAR(getEye(), 0, 0.05f);
  showLamp();
  const Vector3 floor{lamp / 2, 0, 3};
  FindFox()->GetTransform().SetPosition({0, 0, 0});  // not where the finger touches
  // The player moves the camera by hand. From now on it has to stay there, even when another
  // screen has been open.
  Drag(floor, floor - Vector3(lamp / 4, 0, 0));
  Run(1);
  const float chosen = getEye();
  EXPECT_GT(std::abs(chosen), 0.3f);
  showTasks();
  EXPECT_NEAR(getEye(), chosen, 0.05f) << "must keep the position that the player has chosen";

  unlock(HubElementType::ParlourLamp);
  core::Bus().Publish(ui::EventHubNewElement{});
  Run(0.3);
  // If another home arrives while the lamp appears, touches must work again.
  core::Bus().Publish(EventHubReload{core::Context::Services<HubManager>().HubData});
  EXPECT_TRUE(engine::IsInterfaceInputOn());
  EXPECT_FALSE(isThere("Sofa"));  // the player's level is too low for it
  // The interrupted appearance must not leave the lamp at a size between nothing and full.
  EXPECT_EQ(FindThing("ParlourLamp").GetLocalScale(), Vector3(1));
}

TEST_F(LivingRoomTest, NewFurnitureIsHiddenUntilNewLevelIsCelebrated) {
  const auto isThere = [] { return FindThing("Treadmill").GetObject().IsActive(); };
  net::ReceivePush("game.item.sync", R"({"currencyBalance": {"501": 20}})");
  // The room is set up again, as after a race that has raised the player's level.
  core::Bus().Publish(EventHubReload{core::Context::Services<HubManager>().HubData});
  // The level is already high enough, but the piece has to wait until the dialog about the new
  // level has been closed.
  EXPECT_FALSE(isThere());
  ASSERT_TRUE(WaitFor([] { return core::FindOpenNamed("PlayerLevelUpgradeDialog"); }));
  core::Dialog<>::CloseAllDialogs();
  EXPECT_TRUE(WaitFor(isThere));
}

TEST_F(LivingRoomTest, NewFurnitureMovesToNearestFreePlace) {
  constexpr int Plant = 1134, Table = 2134;
  const Vector3 place = FindThing("ParlourTable").GetPosition();
  FindThing("ParlourPlant").SetPosition(place);
  // The place is entered in the data as well as in the scene, so that both agree on where the
  // plant is.
  core::Context::Services<HubManager>().HubData->InteractPosDict[Plant] = place;
  core::Bus().Publish(progression::EventUnlockModule{static_cast<net::ModuleType>(Table)});
  core::Bus().Publish(ui::EventHubNewElement{});
  Run(3);
  auto& table = *FindThing("ParlourTable").GetObject().GetComponent<HubElementDraggable>();
  // The table's usual place is taken by the plant, so the table has to move aside, but by less
  // than 2.
  EXPECT_TRUE(table.OverlappingObjects().empty());
  EXPECT_LT(glm::distance(table.GetTransform().GetPosition(), place), 2);
  EXPECT_FALSE(GetHome().InteractPosDict.contains(Table));  // the player has not moved it
  EXPECT_EQ(FindThing("ParlourPlant").GetPosition(), place);
}

TEST_F(LivingRoomTest, FurnitureDoesNotOverlapAtFirst) {
  const auto all = ui::SceneMag::Instance().GetCurrent()->Find("interactRoot")->GetChildren();
  // All pieces are switched on before the first check, so that each is compared with all others
  // and not only with those before it.
  for (engine::SceneObject* piece : all) piece->SetActive(true);
  for (const engine::SceneObject* piece : all) {
    auto* const movable = piece->GetComponent<HubElementDraggable>();
    EXPECT_TRUE(!movable || movable->OverlappingObjects().empty()) << piece->GetName();
  }
}

TEST_F(LivingRoomTest, SignsFitTheirTextInEachLanguage) {
  const engine::SceneObject& room = *ui::SceneMag::Instance().GetCurrent()->Find("interactRoot");
  for (engine::SceneObject* piece : room.GetChildren()) {
    piece->SetActive(true);
    // Not each piece has a sign, so the result of the search is checked.
    if (engine::SceneObject* const sign = piece->Find("tip")) sign->SetActive(true);
  }
  // The next gifts are not ready yet.
  net::ReceivePush("game.idle.v2.sync", fmt::format(R"({{"idleLevel": 1, "claimTime": {}}})",
                                                    core::TimeKit::GetServerTime()));
  Run(4);
  for (const engine::Language& language : engine::GetLanguages()) {
    engine::Localisation::Instance().SetLanguage(language.code);
    // The signs change their texts on this event, so it has to follow the new language before the
    // faults are searched.
    core::Bus().Publish(core::EventChangeLang{});
    EXPECT_EQ(app::FindScreenFaults(room), std::vector<std::string>()) << language.name;
  }
  // The language belongs to a shared instance, so it is set back for the tests that follow.
  engine::Localisation::Instance().SetLanguage("en");
}

TEST_F(LivingRoomTest, SecondTapSwitchesLamp) {
  engine::Transform& lamp = FindThing("ParlourLamp");
  lamp.GetObject().SetActive(true);
  const Vector3 foot = lamp.GetPosition() + Vector3(0, 1, 0.4f);
  const auto isDark = [] { return GetHome().InteractStateDict.at(734) == 1; };
  // The lamp's sign keeps its size, however quickly it appears and disappears.
  const engine::Transform& sign = lamp.GetObject().Find("tip")->GetTransform();
  const Vector3 size = sign.GetLocalScale();
  // Selects the lamp and deselects it again without any pause, so each animation of the sign
  // interrupts the one before.
  for (int i = 0; i < 3; ++i) {
    Tap(foot);
    Tap({0, 0, 3});
  }
  Tap(foot);
  // The first tap after these only selects the lamp. The state must not change until the second.
  EXPECT_FALSE(isDark());
  Run(0.5);
  EXPECT_EQ(sign.GetLocalScale(), size);
  Tap(foot);
  EXPECT_TRUE(isDark());
  Relaunch();
  EXPECT_TRUE(isDark());
}

TEST_F(LivingRoomTest, HoldsOneToSixAthletes) {
  roster::FillSampleRoster();
  core::Open<LayoutAthListDialog>();
  Run(1);
  auto* const dialog = core::FindOpen<LayoutAthListDialog>();
  const auto cells = dialog->GetObject().GetComponentsInChildren<LayoutAthListItem>();
  // The fox is the only selected athlete, and the home may not become empty, so this click has no
  // effect.
  cells.at(0)->OnClick();  // the fox stays, because it is the only one
  // Chooses six more athletes. Together with the fox that would be seven, so the last choice must
  // be refused.
  for (int i = 1; i <= 6; ++i) cells.at(i)->OnClick();
  dialog->OnConfirm();
  EXPECT_EQ(GetHome().AthleteLayout.size(), 6);
  EXPECT_TRUE(GetHome().AthleteLayout.contains(Fox));
  // The room has to show as many athletes as the data lists.
  EXPECT_EQ(SubSceneHomeHub::Instance()->GetComponentsInChildren<HubInteractAthlete>().size(), 6);
}

TEST_F(LivingRoomTest, VisitShowsOtherHomeAndReturns) {
  const auto isHost = [](HubModeType mode) {
    return SubSceneHomeHub::Instance()->GetDataFetcher().HubData->ModeType == mode;
  };
  core::Context::Services<HubManager>().LoadOtherLayout("200058");
  ASSERT_TRUE(WaitFor([] { return core::IsOpen<VisitorHomeInfoDialog>(); }));
  EXPECT_TRUE(isHost(HubModeType::GuestMode));
  // The player's own controls are hidden during the visit and come back after it.
  EXPECT_FALSE(HomeUI::InsHome()->OnShowing());
  EXPECT_GT(SubSceneHomeHub::Instance()->GetDataFetcher().GetAllAthleteInfo().size(), 2u);
  Run(1);
  // In the meantime, the server corrects the player's own home.
  net::ReceivePush(
      "game.home.self.layout.sync",
      R"({"athleteLayout": {"103": 1}, "InteractUnitStateMap": {"734": {"id": 734, "state": 1}}})");
  // The correction goes into the player's own data, but the room must go on showing the host's
  // home until the visit ends.
  EXPECT_TRUE(isHost(HubModeType::GuestMode));
  core::FindOpen<VisitorHomeInfoDialog>()->OnBackClick();
  EXPECT_TRUE(WaitFor([&] { return isHost(HubModeType::UserMode); }));
  EXPECT_TRUE(HomeUI::InsHome()->OnShowing());
  // The correction was not lost: the player's home has the single athlete that the server sent
  // during the visit.
  EXPECT_EQ(GetHome().AthleteLayout.size(), 1u);

  core::Context::Services<HubManager>().LoadOtherLayout("0");  // no such player
  EXPECT_TRUE(WaitFor([] { return core::Dialog<>::CheckDialogShowing("TipsDialog"); }));
  // A failed visit shows a tip and must not open the dialog of a visited home.
  EXPECT_FALSE(core::IsOpen<VisitorHomeInfoDialog>());
}

}  // namespace
}  // namespace racer::home
