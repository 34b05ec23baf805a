/*
 * Runs whole races in an engine without a display host and checks what a player would see: where
 * athletes, cameras, labels, effects and sounds are at given moments. A local server object
 * simulates the race and feeds frames to the same singletons that the game uses, so the tests step
 * time forward and then read those singletons and the scene. One group lets the simulation run
 * freely. A second group pauses the server, keeps one of its frames as a template, edits it and
 * queues copies by hand. Singletons exist only between the start and the destruction of a race, so
 * each check has to fall within that span.
 */
#include <set>

#include "core/services/context.h"
#include "engine/text/world_text.h"
#include "net/config/boot_config_manager.h"
#include "race/effects/base_effect.h"
#include "race/flow/racing_event_manager.h"
#include "race/hud/athlete_badge_game_view.h"
#include "race/results/broadcast_item.h"
#include "race/stage/broadcast_core.h"
#include "race/stage/game_maps.h"
#include "race/stage/path_creator.h"
#include "race/stage/race_cameras.h"
#include "race/units/animals_run_manager.h"
#include "race/units/carry_unit.h"
#include "race/units/game_core_manager.h"
#include "race/units/head_label.h"
#include "race/units/head_widgets.h"
#include "race/units/interact_unit.h"
#include "server/battle/direct_race.h"
#include "support/engine_test.h"

namespace racer::race {
namespace {

using engine::Vector3;
using server::DirectRace;

// Fixture that owns one race at a time. The helpers below read game singletons, so they may be
// called only after Begin() has shown the race.
class RaceSceneTest : public test::EngineTest {
 protected:
  // The narrowest phones by default.
  explicit RaceSceneTest(engine::Vector2 screen = {1080, 2520})
      : EngineTest(engine::MakeNullHost(screen)) {}
  // Runs before the destructor of EngineTest, so the engine is still there while the race is torn
  // down.
  ~RaceSceneTest() override { engine::Destroy(race); }

  // Puts the server on a new scene object and steps the engine until the race is shown, so that
  // callers can use athletes and cameras at once. It replaces `race` without destroying the
  // earlier one: a test that begins several races must destroy each before the next.
  DirectRace& Begin(const DirectRace::Plan& plan) {
    race = &engine::SceneObject::Create("race").AddComponent<DirectRace>();
    race->Begin(plan);
    EXPECT_TRUE(WaitFor([&] { return race->IsShown(); }));
    return *race;
  }
  // Dereferences the instance, which is null once the race is destroyed. Test the pointer itself,
  // as RaceLeavesNothingForTheNext does, when the race may be gone.
  static AnimalsRunManager& Engine() { return *AnimalsRunManager::Instance(); }
  static AthleteCoreData& Athletes() { return GameCoreManager::Instance().AthleteData; }
  // Gives the position drawn now, which can differ from NextPos, the target set by the latest
  // frame.
  static Vector3 PlaceOf(int unitId) { return Athletes().GetTransform(unitId)->GetPosition(); }

  // Returns the athletes whose faces are shown from close up, before the camera moves behind them.
  std::set<int> FindPresentedAthletes() {
    // A set, because the same face is usually visible in many successive steps and must count
    // once.
    std::set<int> presented;
    // Must be called while the presentation is on, otherwise the result is empty. The loop has no
    // time limit and ends only when the camera type changes.
    while (GameCameraManager::Instance()->GetCurCameraType() ==
           GameCameraType::PreMatchPresentAll) {
      // Even a duration of zero advances the engine by a step; the loops that wait for a state
      // depend on this.
      Run(0);
      const engine::Camera& camera = *GameCameraManager::Instance()->GetCurrentUseCamera();
      for (const auto& [unitId, athlete] : Athletes().Units) {
        const Vector3 head = athlete.Mono->GetHeadTop().GetPosition(),
                      seen = camera.WorldToViewport(head);
        // Points from the head to the camera. A positive dot product with the athlete's forward
        // direction means that the camera sees the face and not the back of the head.
        const Vector3 way = camera.GetTransform().GetPosition() - head;
        const bool isInFront = glm::dot(way, athlete.Mono->GetBaseTransform().GetForward()) > 0;
        // Viewport coordinates go from 0 to 1 across the screen, so this accepts heads in the
        // middle 60 percent of the width, below the top tenth and less than 6 units deep.
        if (isInFront && seen.z < 6 && seen.x > 0.2f && seen.x < 0.8f && seen.y < 0.9f) {
          presented.insert(unitId);
        }
      }
    }
    return presented;
  }

  engine::Ref<DirectRace> race;
};

TEST_F(RaceSceneTest, ShowsRaceOfTheServer) {
  Begin({.mapId = 103});
  ASSERT_EQ(Athletes().Units.size(), 8u);
  // The tracked unit is the athlete that the camera follows, here the player's own.
  const int player = Athletes().TrackedUnit;
  EXPECT_TRUE(GameCoreManager::Instance().IsPlayerUnit(player));
  const GameCameraManager& cameras = *GameCameraManager::Instance();
  EXPECT_EQ(cameras.GetCurCameraType(), GameCameraType::PreMatchPresentAll);
  Run(14);
  EXPECT_TRUE(Engine().IsRunning());
  EXPECT_EQ(cameras.GetCurCameraType(), GameCameraType::PlayerFollowLockFacing);

  const VertexPath& path =
      GameCoreManager::Instance().MapLoader.GetMapEntity()->PathEntity->pathCreator->GetPath();
  // Taken after the presentation, since the reference is read in each step of the loop below and
  // must belong to the camera that follows the athlete.
  const engine::Transform& eye = cameras.GetCurrentUseCamera()->GetTransform();
  // The camera stays behind the athlete from start to finish, even when it leads.
  const engine::Transform& own = *Athletes().GetTransform(player);
  // The effect lasts 100 seconds so that it does not run out on the way and the athlete gets ahead
  // of the others.
  race->GetSimulation().FindRunner(player)->Take({.percent = 12, .seconds = 100});
  Vector3 earlier = PlaceOf(player);
  float longestStep = 0;
  while (!Athletes().IsFinish(player)) {
    Run(0);
    const Vector3 place = PlaceOf(player), way = place - eye.GetPosition();
    // Keeps the greatest distance covered in one step, which reveals a single jump that an average
    // would hide. At 60 steps per second, 0.5 meters per step are 30 meters per second.
    longestStep = std::max(longestStep, glm::distance(place, earlier));
    earlier = place;
    ASSERT_LT(glm::distance(place, path.GetClosestPointOnPath(place)), 7);
    ASSERT_LT(glm::length(way), 16);
    // Both vectors have length 1, so the dot product is the cosine of the angle: 0.7 allows about
    // 45 degrees off the view axis, and 0.6 in the next line about 53 degrees between the two
    // directions.
    ASSERT_GT(glm::dot(glm::normalize(way), eye.GetForward()), 0.7f);
    ASSERT_GT(glm::dot(eye.GetForward(), own.GetForward()), 0.6f);
  }
  EXPECT_LT(longestStep, 0.5f);  // 30 meters per second
  // Leaves time for the slower athletes to arrive and for the finish animations to end.
  Run(10);
  EXPECT_EQ(BattleRoomManager::Room().SingleFinishData.size(), 8u);
  for (const auto& [unitId, athlete] : Athletes().Units) EXPECT_TRUE(athlete.Data->FinishAnimEnd);
  // With a steady supply of frames, the client should hardly ever have to invent one.
  EXPECT_LE(Engine().GetFrameInterpolationCount(), 1);

  race->ShowPodium();
  Run(1.5);
  EXPECT_EQ(cameras.GetCurCameraType(), GameCameraType::FinishMatchCamera);
  std::vector<Vector3> places;  // first, second, third …
  for (const auto& [rank, finish] : BattleRoomManager::Room().SingleFinishData) {
    places.push_back(PlaceOf(finish.entitynumber()));
  }
  // Compares the first with the second and the second with the third; lower ranks have no step of
  // their own to check.
  for (std::size_t i = 1; i < 3; ++i) EXPECT_GT(places[i - 1].y, places[i].y);
  const engine::Camera& camera = *cameras.GetCurrentUseCamera();
  for (const Vector3& place : places) {
    const Vector3 seen = camera.WorldToViewport(place);
    // The address difference is the index of the place, which works only because the loop iterates
    // by reference. The first three must stay within 0.13 to 0.87 of the width, the others just on
    // the screen.
    const float margin = &place - places.data() < 3 ? 0.13f : 0;
    EXPECT_TRUE(seen.x > margin && seen.x < 1 - margin && seen.y > 0.27f && seen.y < 1);
  }
}

// Eight equal athletes arrive close together.
TEST_F(RaceSceneTest, CrowdFindsRoomBehindTheFinish) {
  // Equal models and a fixed seed make the arrival crowded and repeatable, and starting at frame
  // 400 skips the presentation.
  Begin({.mapId = 301, .models = std::vector<int>(8, 502), .seed = 2, .firstFrame = 400});
  const auto& units = Athletes().Units;
  while (
      !std::ranges::all_of(units, [](const auto& unit) { return unit.second.Data->FinishAnimEnd; }))
    Run(0.1);
  for (const auto& [unitId, athlete] : units) {
    // Compares each pair in both directions; an athlete paired with itself passes through the
    // first condition.
    for (const auto& [otherId, other] : units)
      EXPECT_TRUE(unitId == otherId || glm::distance(PlaceOf(unitId), PlaceOf(otherId)) > 0.8f);
  }
}

TEST_F(RaceSceneTest, LeaderInOuterLaneStaysOnTheScreen) {
  Begin({.mapId = 101});
  Run(14);
  const int player = Athletes().TrackedUnit;
  const engine::Camera& camera = *GameCameraManager::Instance()->GetCurrentUseCamera();
  auto& runner = *race->GetSimulation().FindRunner(player);
  runner.Take({.percent = 12, .seconds = 100});
  while (!Athletes().IsFinish(player)) {
    // Set again before each step, so that the athlete is kept in the outer lane even if the
    // simulation steers it elsewhere.
    runner.side = -4.2f;
    Run(0.1);
    const float x = camera.WorldToViewport(PlaceOf(player)).x;
    ASSERT_TRUE(x > 0.1f && x < 0.9f) << x;
  }
}

class UsualPhoneTest : public RaceSceneTest {
 protected:
  // A ratio of 16:9 instead of the default 21:9, so the screen is less tall for the same width and
  // the camera frames the athletes differently.
  UsualPhoneTest() : RaceSceneTest({1080, 1920}) {}
};

TEST_F(UsualPhoneTest, AthletesInFrontStayOnTheScreenUntilTheFinish) {
  Begin({.mapId = 102});
  Run(14);
  const int player = Athletes().TrackedUnit;
  const engine::Camera& camera = *GameCameraManager::Instance()->GetCurrentUseCamera();
  const int length = core::Context::Services<GameMaps>().GetMapData(102)->MapLength;
  int seen = 0;
  while (!Athletes().IsFinish(player)) {
    Run(0.1);
    const auto& states = Engine().GetUnitStateMap();
    const double own = FindUnitState(states, player)->distanceall();
    for (const auto& [unitId, athlete] : Athletes().Units) {
      // Uses >= so that the player's own athlete is included and must stay on the screen too.
      const bool isInFront = FindUnitState(states, unitId)->distanceall() >= own;
      // Checks only the last 25 meters before the player's finish. On a track of 400 meters, for
      // example, checks would begin when the player's athlete has covered 375.
      if (own < length - 25 || !isInFront || Athletes().IsFinish(unitId)) continue;
      const float x = camera.WorldToViewport(PlaceOf(unitId)).x;
      EXPECT_TRUE(x > 0 && x < 1) << unitId;
      ++seen;
    }
  }
  // Without this, the test would pass even if the condition above had skipped every athlete in
  // every step.
  EXPECT_GT(seen, 0);
}

TEST_F(UsualPhoneTest, AthleteIsLargeBesideVisibleRivals) {
  Begin({.mapId = 102});
  Run(14);
  const int player = Athletes().TrackedUnit;
  const engine::Transform& own = *Athletes().GetTransform(player);
  const engine::Camera& camera = *GameCameraManager::Instance()->GetCurrentUseCamera();
  int frames = 0, beside = 0, seen = 0;
  float height = 0;
  for (; !Athletes().IsFinish(player); ++frames) {
    Run(0.1);
    const Vector3 head = own.GetPosition() + Vector3(0, 1.65f, 0);
    // The difference between head and feet in viewport units is the share of the screen height
    // that the athlete fills. The sum is divided by the number of steps below; an average of 0.14
    // is about 269 of 1920 pixels.
    height += camera.WorldToViewport(head).y - camera.WorldToViewport(own.GetPosition()).y;
    for (const auto& [unitId, athlete] : Athletes().Units) {
      const Vector3 way = PlaceOf(unitId) - own.GetPosition();
      // Only rivals within 2 meters count as beside the athlete; those farther away may leave the
      // screen.
      if (unitId == player || glm::length(way) > 2) continue;
      const float x = camera.WorldToViewport(PlaceOf(unitId)).x;
      ++beside;
      seen += x > 0 && x < 1;
    }
  }
  EXPECT_GT(height / static_cast<float>(frames), 0.14f);
  EXPECT_GT(beside, 0);
  // Integer division rounds down: of 30 sightings, 30 * 95 / 100 = 28 must be on the screen, so
  // two may miss it.
  EXPECT_GE(seen, beside * 95 / 100);
}

TEST_F(RaceSceneTest, PresentationBeginsWithAllAthletes) {
  Begin({.mapId = 103});
  Run(1);
  const engine::Camera& camera = *GameCameraManager::Instance()->GetCurrentUseCamera();
  for (const auto& [unitId, athlete] : Athletes().Units) {
    const Vector3 seen = camera.WorldToViewport(PlaceOf(unitId));
    EXPECT_TRUE(seen.x > 0.02f && seen.x < 0.98f && seen.y > 0.25f && seen.y < 0.75f) << unitId;
  }
}

// Before the race, each athlete's face is shown from close up. Players who know the presentation
// join at frame 61, and see only their own athlete.
TEST_F(RaceSceneTest, EveryAthleteIsPresentedBeforeTheRace) {
  // Pairs the first frame with the number of faces expected: all eight from frame 1, one from
  // frame 61.
  for (const auto& [firstFrame, faces] : {std::pair(1, 8u), {61, 1u}}) {
    Begin({.mapId = 103, .firstFrame = firstFrame});
    const std::set<int> presented = FindPresentedAthletes();
    EXPECT_EQ(presented.size(), faces);
    EXPECT_TRUE(presented.contains(Athletes().TrackedUnit));
    // Both ways of joining leave the presentation at the same frame, so a late player is not
    // behind the others.
    EXPECT_EQ(Engine().GetFrameId(), 101);
    // Power ratings disappear when the race starts.
    const AthleteUnitMono& rival = *Athletes().Units.at(1).Mono;
    // Shown on purpose, so that the later check proves that the start of the race hides the
    // rating, not that it was never visible.
    rival.GetPowerTip().ShowPowerAnim();
    Run(3.5);
    EXPECT_TRUE(Engine().IsRunning());
    EXPECT_FALSE(rival.GetPowerTip().GetObject().IsActive());
    // Destroys the whole scene object, and the steps that follow let the engine finish the removal
    // before the next pass begins a race. `rival` must not be used from here on.
    engine::Destroy(&race->GetObject());
    Run(0.5);
  }
}

TEST_F(RaceSceneTest, NamesAppearWhenTheAthletesLand) {
  Begin({.mapId = 103});
  const AthleteUnitMono& athlete = *Athletes().Units.at(Athletes().TrackedUnit).Mono;
  // The label is hidden by scaling it to zero rather than by deactivating it, so the scale tells
  // whether it is visible.
  const auto isNamed = [&] { return athlete.GetHeadLabel().GetTransform().GetLocalScale().x > 0; };
  while (!athlete.IsFalling()) Run(0);
  // The label is checked before each step, so the step in which the athlete lands is not held
  // against it.
  for (; athlete.IsFalling(); Run(0)) ASSERT_FALSE(isNamed());
  Run(0.3);
  EXPECT_TRUE(isNamed());
}

TEST_F(RaceSceneTest, PresentationEndsBehindTheAthleteAfterMissedFrames) {
  Begin({});
  Run(2);
  // Takes frames from the server and drops them, so the client never receives these 40 and has to
  // cope with the gap during the presentation.
  for (int i = 0; i < 40; ++i) race->TakeFrame();
  const GameCameraManager& cameras = *GameCameraManager::Instance();
  while (cameras.GetCurCameraType() == GameCameraType::PreMatchPresentAll) Run(0);
  const engine::Transform& own = *Athletes().GetTransform(Athletes().TrackedUnit);
  const engine::Transform& eye = cameras.GetCurrentUseCamera()->GetTransform();
  EXPECT_GT(glm::dot(eye.GetForward(), own.GetForward()), 0.6f);
}

TEST_F(RaceSceneTest, PresentationUsesCamerasOfTheTable) {
  auto& table = net::BootConfigManager::Battle;
  // The table is shared by the whole process, so the original is kept here and put back at the end
  // for the tests that follow.
  const auto own = table.GetValue();
  // A copy, because changing the bundle through the original pointer would also change what is
  // restored.
  auto servers = std::make_shared<net::BattleCfgBundle>(*own);
  // Both presentation shots are replaced, so the expected height does not depend on which of them
  // opens the presentation.
  for (const auto shot :
       {GameCameraType::PreMatchPresentAll, GameCameraType::PreMatchPresentAllSecond}) {
    servers->MapCameraCfg.CameraDataDict[shot] = {
        .CameraType = shot, .InitialPos = {0, 40, -8}, .InitialFov = 50};
  }
  table.SetValue(servers);
  Begin({.mapId = 103});
  Run(0.1);
  const engine::Camera& camera = *GameCameraManager::Instance()->GetCurrentUseCamera();
  const float ground = PlaceOf(Athletes().TrackedUnit).y;
  // Measured from the athlete's feet, since the track need not lie at height zero.
  EXPECT_NEAR(camera.GetTransform().GetPosition().y - ground, 40, 1);
  Run(14);
  // After the presentation, the height from the table must no longer apply.
  EXPECT_LT(camera.GetTransform().GetPosition().y - ground, 10);
  // The checks above use EXPECT, which continues after a failure, so this line is still reached.
  // An ASSERT would return early and leave the changed table behind.
  table.SetValue(own);
}

TEST_F(RaceSceneTest, RaceLeavesNothingForTheNext) {
  Begin({.mapId = 101, .firstFrame = 200});
  Run(3);
  engine::Destroy(&race->GetObject());
  Run(0.5);
  const auto listRoots = [] {
    std::vector<std::string> names;
    for (const engine::SceneObject* root : engine::Scene::Instance().GetRoots()) {
      names.push_back(root->GetName());
    }
    return names;
  };
  // Recorded after the first race rather than before it, so objects that are created once and kept
  // on purpose belong to the baseline. Anything a second race adds for good shows up as a
  // difference at the end.
  const std::vector<std::string> roots = listRoots();
  EXPECT_FALSE(AnimalsRunManager::Instance());
  // Uses another map and four athletes instead of eight, so leftovers of the first race would show
  // in the counts and map names below.
  Begin({.mapId = 201, .models = {2102, 802, 1302, 1502}});
  Run(2);
  EXPECT_EQ(Athletes().CompetitionUnits.size(), 4u);
  std::set<std::string> maps;
  std::size_t athletes = 0;
  for (const engine::SceneObject* root : engine::Scene::Instance().GetRoots()) {
    if (root->GetName().starts_with("MapEntity_")) maps.insert(root->GetName());
    athletes += root->GetComponent<AthleteUnitMono>() != nullptr;
  }
  EXPECT_EQ(maps, std::set<std::string>{"MapEntity_201"});
  EXPECT_EQ(athletes, 4u);
  engine::Destroy(&race->GetObject());
  Run(0.5);
  // Compares names, their number and their order, so a duplicate left behind is noticed as well.
  EXPECT_EQ(listRoots(), roots);
}

// The phone may need some seconds to load the race.
TEST_F(RaceSceneTest, WelcomeIsPlayedIfPlayerJoinsBeforeStart) {
  for (const auto& [firstFrame, isHeard] : {std::pair(61, true), {200, false}}) {
    DirectRace& server = Begin({.mapId = 103, .firstFrame = firstFrame});
    // While paused, the server sends nothing by itself, and the frames below arrive only when the
    // test hands them over.
    server.Pause(true);
    response::BroadcastState welcome;
    welcome.set_contentid(1);
    // The welcome starts with the first frame of the player, so what differs between the passes is
    // how far the race has come: frame 61 is before the start, frame 200 after it.
    welcome.set_startframe(firstFrame);
    BattleRoomManager::Instance().BroadcastStateOnAdd(welcome);
    // Delivers 30 frames at once, as they would pile up while a phone is still loading.
    for (int i = 0; i < 30; ++i) BattleRoomManager::Instance().FrameStateOnAdd(server.TakeFrame());
    Run(0.2);
    const auto& announcer = BroadcastCore::Instance()->GetObject();
    EXPECT_EQ(announcer.GetComponentInChildren<BroadcastItem>() != nullptr, isHeard) << firstFrame;
    engine::Destroy(&race->GetObject());
    Run(0.5);
  }
}

TEST_F(RaceSceneTest, ExtrapolatesBrieflyWithoutFrames) {
  DirectRace& server = Begin({.mapId = 101, .firstFrame = 300});
  const int player = Athletes().TrackedUnit;
  Run(0.1);  // a late player joins at the current position
  // The athlete must appear near its target at once instead of gliding there from the starting
  // line.
  EXPECT_LT(glm::distance(PlaceOf(player), Athletes().GetFullData(player).Data->NextPos), 2);
  Run(2);
  server.Pause(true);
  Run(0.2);  // the last frame arrives
  // Read after the last real frame was consumed, so the differences below contain only frames that
  // the client made up.
  const int interpolatedBefore = Engine().GetFrameInterpolationCount(),
            frame = Engine().GetFrameId();
  const Vector3 start = PlaceOf(player);
  Run(1);
  EXPECT_GT(glm::distance(PlaceOf(player), start), 5);
  Run(2);
  // Three seconds have passed without frames, yet only 13 to 15 were made up: extrapolation stops
  // after a limit and the athlete comes to rest.
  EXPECT_LE(Engine().GetFrameInterpolationCount() - interpolatedBefore, 15);
  EXPECT_GE(Engine().GetFrameInterpolationCount() - interpolatedBefore, 13);
  EXPECT_EQ(Engine().GetAvailableFrameChaseCount(), 0);
  const Vector3 rest = PlaceOf(player);
  Run(0.5);
  EXPECT_LT(glm::distance(PlaceOf(player), rest), 0.1f);

  // Frames from the server count even if their numbers are lower than the extrapolated ones.
  server.Pause(false);
  // The client counted on while the server stood still, so its number is now ahead of the
  // server's.
  const int reached = Engine().GetFrameId();
  EXPECT_GT(reached, frame);
  Run(0.1);
  // The server's frames still have lower numbers here, and the client's number must not go back.
  // It rises again once the server has caught up, which the 4 seconds below allow for.
  EXPECT_EQ(Engine().GetFrameId(), reached);
  Run(4);
  EXPECT_GT(Engine().GetFrameId(), reached);
}

TEST_F(RaceSceneTest, NewLoadCancelsPreviousOne) {
  Begin({.mapId = 101, .firstFrame = 200});
  std::vector<std::string> ends;
  const auto load = [&](const char* name) {
    // A coroutine lambda with captures would lose them when the lambda object goes away while the
    // coroutine is suspended. Parameters are copied into the coroutine itself, so `name` is passed
    // by value, and `ends` may be a pointer because the test waits for each load to end.
    struct Loader {
      static engine::Task<> Load(std::vector<std::string>* ends, std::string name) {
        const bool isLoaded = co_await GameCoreManager::Instance().LoadAsset();
        ends->push_back(name + (isLoaded ? " loaded" : " ended"));
      }
    };
    engine::StartTask(Loader::Load(&ends, name));
  };
  load("first");
  load("second");
  EXPECT_TRUE(WaitFor([&] { return ends.size() == 2; }));
  // The order matters too: the first load has to give up before the second completes, and its
  // caller must learn of it through the result.
  EXPECT_EQ(ends, (std::vector<std::string>{"first ended", "second loaded"}));
  // Eight models, not more or fewer, show that the cancelled load left neither duplicates nor
  // gaps.
  EXPECT_EQ(std::ranges::count_if(Athletes().Units,
                                  [](const auto& unit) { return bool(unit.second.Model); }),
            8);
  response::InitRoomInfo room;
  // No map has this number, so loading has to end with false instead of waiting forever.
  room.set_mapid(7);
  BattleRoomManager::Instance().RoomInit(room, std::make_shared<RoomRule>());
  load("unknown map");
  EXPECT_TRUE(WaitFor([&] { return ends.size() == 3; }));
  EXPECT_EQ(ends.back(), "unknown map ended");
}

// Uses handmade frames, for events that the simulation does not produce on demand.
class RaceFramesTest : public RaceSceneTest {
 protected:
  // Extrapolation is turned off before the race begins, so that only frames from Queue() move it.
  // The paused server then gives a single frame as the template, which is sent once to put the
  // scene into a known state.
  RaceFramesTest() {
    SetExtrapolation(false);
    Begin({.mapId = 101, .models = {2102, 802, 1302, 1502}, .firstFrame = 200, .things = 16})
        .Pause(true);
    state = *race->TakeFrame();
    Send();
  }
  // The setting lives in a singleton, so it has to be reset for the tests that follow.
  ~RaceFramesTest() override { SetExtrapolation(true); }
  static void SetExtrapolation(bool value) {
    // Frames here start at 200 and rise by one. With 131 the countdown is over and the client may
    // extrapolate; with 100'000 it lies far ahead, and the client waits for real frames.
    RacingEventManager::Instance().CountDownStartFrame = value ? 131 : 100'000;
  }
  // Each frame needs a higher number to count as new. The whole state is copied, so events and
  // flags are sent again with the next frame unless the test clears them.
  void Queue() {
    state.set_frameid(state.frameid() + 1);
    // The frame is taken from the manager and handed back to it by move; `state` stays with the
    // test for further edits.
    BattleRoomManager::FramePointer frame = BattleRoomManager::Instance().TakeEmptyFrame();
    *frame = state;
    BattleRoomManager::Instance().FrameStateOnAdd(std::move(frame));
  }
  void Send() {
    Queue();
    Run(0.12);
  }
  // The index is the position in the frame's list, not the entity number. With four athletes,
  // index 3 is the player's own.
  response::UnitState& Unit(int index) {
    return *state.mutable_unitstatemap(index)->mutable_value();
  }

  response::FrameState state;
};

TEST_F(RaceFramesTest, ServerDecidesWhoHasFinished) {
  const MapLoader& map = GameCoreManager::Instance().MapLoader;
  const float length = map.GetMapEntity()->PathEntity->pathCreator->GetPath().GetLength();
  const int unitId = Unit(0).entitynumber();
  SetExtrapolation(true);
  // The last 3 meters must take longer than the 0.12 seconds of Send() but be covered in the 0.5
  // seconds after it, so the finish is reached by extrapolation alone.
  Unit(0).set_distanceall(length - 3);
  Unit(0).mutable_speedprogressstate()->set_progressvalue(10);
  Send();
  EXPECT_FALSE(Athletes().IsFinish(unitId));
  Run(0.5);  // extrapolated to the finish
  EXPECT_TRUE(Athletes().IsFinish(unitId));
  // The server now reports a position before the finish, which has to undo the finish that the
  // client had only predicted.
  Unit(0).set_distanceall(length - 30);
  Send();
  EXPECT_FALSE(Athletes().IsFinish(unitId));
  EXPECT_TRUE(Athletes().GetFullData(unitId).Data->Running);
}

TEST_F(RaceFramesTest, FlowersFallOnPlayersAthleteEvenIfLast) {
  // Looks for any effect below the map, so it relies on no other effect being there in these
  // frames.
  const auto isFlowering = [] {
    const auto& map = GameCoreManager::Instance().MapLoader.GetMapEntity();
    return map->MapRoot->GetObject().GetComponentInChildren<BaseEffect>() != nullptr;
  };
  const int field = static_cast<int>(Athletes().CompetitionUnits.size());
  // The rival comes first because its pass must show no flowers; after the player's pass they
  // would already be there. The winner gets none, while the player's athlete gets them at rank 4
  // of 4.
  for (const auto& [index, rank, isOwn] : {std::tuple(0, 1, false), {3, field, true}}) {
    Unit(index).set_isfinish(true);
    Unit(index).set_rank(rank);
    Send();
    EXPECT_TRUE(Athletes().IsFinish(Unit(index).entitynumber()));
    EXPECT_EQ(isFlowering(), isOwn);
  }
}

// Some servers list a badge for as long as it is active, and frames may arrive late.
TEST_F(RaceFramesTest, BadgeIsShownOncePerActivation) {
  const auto& hud =
      *engine::Scene::Instance().Find("badgeView")->GetComponent<AthleteBadgeGameView>();
  const auto count = [&] { return hud.GetComponentsInChildren<AthleteBadgeGameItem>().size(); };
  SetExtrapolation(true);
  // Each pair says whether the server lists the badge and how many items should exist afterwards.
  // The first frame shows one, the repeated listing adds none, the frame without it only ends the
  // activation, and the next listing counts as new and makes two.
  for (const auto& [isWorking, shown] : {std::pair(true, 1), {true, 1}, {false, 1}, {true, 2}}) {
    Unit(3).clear_skillbuffstate();
    if (isWorking) {
      response::SkillAndBuffState& badge = *Unit(3).add_skillbuffstate();
      badge.set_skillid(1001);
      badge.set_stateflag(StateBegins);
    }
    Send();
    EXPECT_EQ(count(), shown);
    // Frames made up by the client repeat the last state and must not show the badge again.
    Run(0.2);  // extrapolated
  }
}

// The window was minimized, or the connection stalled.
TEST_F(RaceFramesTest, MissedFramesLeadToCurrentState) {
  // These references point into `state`, so it may be edited but not replaced while they are in
  // use.
  response::UnitState &own = Unit(3), &other = Unit(0), &first = Unit(1);
  const auto note = [](response::UnitState& unit, int flag) {
    response::SkillAndBuffState& item = *unit.add_skillbuffstate();
    item.set_statetype(static_cast<int>(EffectStateType::Item));
    item.set_skillid(122);
    item.set_triggerid(unit.entitynumber());
    item.set_stateflag(flag);
  };
  // Effects are recognized by the beginning of their object's name, and only those below the given
  // athlete count.
  const auto shows = [](const response::UnitState& unit, std::string_view name) {
    const auto& mono = *Athletes().Units.at(unit.entitynumber()).Mono;
    return std::ranges::any_of(mono.GetComponentsInChildren<BaseEffect>(), [&](const auto* effect) {
      return effect->GetObject().GetName().starts_with(name);
    });
  };
  const auto slide = [this](const response::UnitState& unit, response::EventTriggerType type) {
    response::EventTrigger& event = *state.add_eventtrigger();
    event.set_effecttype(type);
    event.set_effectid(unit.entitynumber());
  };
  // This slide begins before the gap and ends within it, so the client has to remove an effect
  // that it is already showing.
  slide(other, response::EnterSlide);
  Send();
  EXPECT_TRUE(shows(other, "operate_slide"));
  constexpr int MissedFrames = 300;
  for (int i = 0; i < MissedFrames; ++i) {
    // Cleared in each pass, so a state or event is present in exactly one of the queued frames and
    // is lost if the client skips that frame carelessly.
    own.clear_skillbuffstate(), other.clear_skillbuffstate(), state.clear_eventtrigger();
    // Both get the item at frame 10, but only the rival's ends, at frame 60. Afterwards the
    // player's athlete must still have its item and slide, and the rival neither.
    if (i == 10) note(own, StateBegins), note(other, StateBegins), slide(own, response::EnterSlide);
    if (i == 60) note(other, StateEnds), slide(other, response::ExitSlide);
    // A collision is over in a moment, so unlike the item it must not be shown when the client
    // catches up later.
    if (i == 90) {
      response::EventTrigger& bump = *state.add_eventtrigger();
      bump.set_effecttype(response::Collision);
      bump.set_effectid(own.entitynumber());
      bump.add_effectactiveviewlist()->set_activeviewid(response::Attacked_Bang);
    }
    // Adds up to 150 meters over 300 frames, so an athlete that still glides through old positions
    // is far from the expected place.
    own.set_x(own.x() - 0.5);
    // True from pass 101 on, so the finish lies 199 frames back and its animation must count as
    // ended.
    first.set_isfinish(i > 100);
    // Queued without running the engine, so that all 300 frames are waiting when it continues.
    Queue();
  }
  Run(0.12);
  const Vector3 place = PlaceOf(own.entitynumber());
  EXPECT_LT(std::abs(place.x - own.x()), 0.5f);
  EXPECT_TRUE(shows(own, "Item_122"));
  EXPECT_FALSE(shows(own, "operate_collision"));
  EXPECT_FALSE(shows(other, "Item_122"));
  EXPECT_TRUE(Athletes().GetFullData(first.entitynumber()).Data->FinishAnimEnd);
  Run(1);  // the swirl fades
  EXPECT_TRUE(shows(own, "operate_slide"));
  EXPECT_FALSE(shows(other, "operate_slide"));
  // Without a connection no frame can end these effects any more, so the client has to remove them
  // itself.
  Engine().OnConnectionLost();
  Run(3);
  EXPECT_FALSE(shows(own, "Item_122"));
  EXPECT_FALSE(shows(own, "operate_slide"));
}

TEST_F(RaceFramesTest, FartherOfOverlappingLabelsIsHidden) {
  const auto getSize = [](const response::UnitState& unit) {
    const AthleteUnitMono& mono = *Athletes().Units.at(unit.entitynumber()).Mono;
    return mono.GetHeadLabel().GetTransform().GetLocalScale().x;
  };
  const engine::Transform& eye =
      GameCameraManager::Instance()->GetCurrentUseCamera()->GetTransform();
  // Moves an athlete relative to the player's own as seen by the camera. (way.z, -way.x) is at
  // right angles to the view direction on the ground: looking along +z, `further` adds to z and
  // `beside` to x.
  const auto place = [&](int index, float further, float beside) {
    const Vector3 way = eye.GetForward(), own = PlaceOf(Unit(3).entitynumber());
    Unit(index).set_x(own.x + further * way.x + beside * way.z);
    Unit(index).set_z(own.z + further * way.z - beside * way.x);
  };
  for (const float beside : {0.0f, 4.0f}) {
    // A negative distance puts the other two behind the player's athlete, where their labels
    // cannot overlap with the pair under test.
    for (const int index : {0, 2}) place(index, -30, 0);  // out of the way
    place(1, 2, beside);
    Send();
    Run(2);
    EXPECT_GT(getSize(Unit(3)), 0.2f);
    // Directly behind, the farther label has to shrink; 4 meters to the side, both have room and
    // stay.
    EXPECT_EQ(getSize(Unit(1)) > 0.2f, beside > 0) << beside;
  }
}

TEST_F(RaceFramesTest, IgnoresInvalidUnitsAndEvents) {
  const int unitId = Unit(1).entitynumber();
  const Vector3 target = Athletes().GetFullData(unitId).Data->NextPos;
  const response::FrameState good = state;
  Unit(1).set_x(std::numeric_limits<double>::quiet_NaN());
  // A valid z next to the invalid x shows that the position is refused as a whole, not only its
  // broken part.
  Unit(1).set_z(5);
  Send();
  EXPECT_EQ(Athletes().GetFullData(unitId).Data->NextPos, target);

  // Removes the invalid position, so that the second frame tests only the faults added below.
  state = good;
  // No athlete has the key 77, and the object and event below also refer to keys that the scene
  // does not know.
  state.mutable_unitstatemap(0)->set_key(77);
  Unit(1).clear_trackcenterpoint();
  Unit(1).clear_naturalskilldurationstate();
  state.add_specialobjectmap()->set_key(78);
  response::EventTrigger& event = *state.add_eventtrigger();
  event.set_effecttype(response::ObjectDie);
  event.set_effectid(79);
  event.set_triggerid(80);
  Send();
  EXPECT_EQ(Engine().GetFrameId(), state.frameid());
  // The frame lacks a track center for this athlete; the earlier one must be kept instead of
  // falling back to zero.
  EXPECT_GT(glm::length(Athletes().GetFullData(unitId).Data->NextTrackCenter), 1);
}

TEST_F(RaceFramesTest, TrackObjectsReactToHits) {
  struct Hit {
    int kind;
    engine::Ref<engine::SceneObject> body;
    Vector3 start;
  };
  std::vector<Hit> hits;
  std::set<int> kinds;
  for (response::SpecialObjectEntry& entry : *state.mutable_specialobjectmap()) {
    const int kind = entry.value().modelid();
    const bool stays = kind == 425 || kind == 725 || kind == 825;
    // Takes one object of each kind and leaves out three kinds. insert() reports false in `second`
    // for a kind that was seen before.
    if (stays || !kinds.insert(kind).second) continue;
    const auto& things = GameCoreManager::Instance().InteractData;
    engine::Ref body = things.GetFullData(entry.key()).Model->GetObject().Find("body");
    // The position is stored before the hit is sent, since the distance flown is measured from it.
    hits.push_back({kind, body, body->GetTransform().GetPosition()});
    // The status and the event go together: the status says that the object is broken, the event
    // who broke it.
    entry.mutable_value()->set_status(response::Die);
    response::EventTrigger& event = *state.add_eventtrigger();
    event.set_effecttype(response::ObjectDie);
    event.set_effectid(entry.key());
    event.set_triggerid(Athletes().TrackedUnit);
  }
  EXPECT_EQ(kinds.size(), 5u);
  Send();
  // The status remains while the event is gone, so the next frame must not start the reaction
  // again.
  state.clear_eventtrigger();
  Send();  // still broken: nothing new
  Run(0.2);
  for (const Hit& hit : hits) {
    const float way = glm::distance(hit.body->GetTransform().GetPosition(), hit.start);
    EXPECT_EQ(way > 2, hit.kind != 325) << hit.kind;  // donuts are eaten where they are
  }
  Run(0.8);
  // Reads the body through its reference, so it has to be deactivated by now, not merely out of
  // sight.
  for (const Hit& hit : hits) EXPECT_FALSE(hit.body->IsActive()) << hit.kind;
}

TEST_F(RaceFramesTest, BombsCountDownForTheirPlayer) {
  response::CarryObject data;
  data.set_modelid(125);
  // The text shows the remaining frames divided by ten and rounded up: at frame 55, 45 remain,
  // which gives 4.5 and thus "5".
  data.set_endframe(100);
  CarryUnit& bomb = *CarryUnitUtil::Create(data, nullptr);
  bomb.CarrierUnitId = Athletes().TrackedUnit;
  const auto& tip = *bomb.GetObject().Find("tipText")->GetComponent<engine::WorldText>();
  const engine::Color early{1, 1, 1}, middle{1, 181 / 255.0f, 46 / 255.0f},
      late{1, 59 / 255.0f, 47 / 255.0f};
  // The color changes with the number: white at 5, orange at 4, red at 2 and below.
  const struct {
    int frame;
    const char* text;
    engine::Color color;
  } cases[] = {{55, "5", early}, {60, "4", middle}, {80, "2", late}, {100, "0", late}};
  for (const auto& [frame, text, color] : cases) {
    bomb.UpdateItem(data, frame);
    EXPECT_EQ(tip.GetText(), text);
    EXPECT_EQ(tip.GetColor(), color) << frame;
  }
  // No athlete of the player has this number, so the countdown has to disappear although the frame
  // is the same as in the first case.
  bomb.CarrierUnitId = 99;
  bomb.UpdateItem(data, 55);
  EXPECT_FALSE(tip.GetObject().IsActive());
  bomb.RecycleItem();
}

}  // namespace
}  // namespace racer::race
