/*
 * Covers three parts of the stage: deciding which touches count as a tap or a long press on an
 * object, switching the podium scene by events, and sizing a line of commentary to its text. The
 * touch test feeds raw input and polls one finder in each frame, because a gesture is only
 * recognized over several calls. The podium test publishes events on the bus and reads the scene
 * afterwards.
 */
#include "core/events/event_bus.h"
#include "core/screen/game_in_out.h"
#include "engine/data/templates.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/copy.h"
#include "engine/ui/graphic.h"
#include "race/results/broadcast_item.h"
#include "race/stage/track_map.h"
#include "support/widget_test.h"

namespace racer::race {
namespace {

using namespace engine;
using ETouchType = core::GameInOut::ETouchType;

class StageToolsTest : public test::WidgetTest {};

TEST_F(StageToolsTest, TapsAndLongPressesReachOneObject) {
  Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
  camera.GetTransform().SetPosition({0, 0, -10});
  SceneObject& ball = SceneObject::Create("ball");
  ball.AddComponent<SphereCollider>();
  SceneObject& other = SceneObject::Create("other");
  core::GameInOut finder(&camera, AllLayers);
  const Vector2 middle = Vector2(running->GetHost().GetScreenSize()) / 2.0f;

  // The rows mark the limits: 0.1 seconds is a tap, 0.7 a long press, and 0.3 is neither. A slip
  // of 5 pixels is forgiven, one of 40 is not. With a guided object only taps on that object
  // count, and a long press on it is ignored.
  const struct {
    const char* name;
    float seconds;
    Vector2 press, slip;
    SceneObject* guided;
    ETouchType expected;
  } cases[] = {
      {"tap", 0.1f, middle, {5, 0}, nullptr, ETouchType::Click},
      {"slow tap", 0.3f, middle, {0, 0}, nullptr, ETouchType::None},
      {"long press", 0.7f, middle, {0, 0}, nullptr, ETouchType::LongClick},
      {"finger moved away", 0.1f, middle, {40, 0}, nullptr, ETouchType::None},
      {"tap beside the object", 0.1f, {5, 5}, {0, 0}, nullptr, ETouchType::None},
      {"tap on the guide's object", 0.1f, middle, {0, 0}, &ball, ETouchType::Click},
      {"tap beside the guide's object", 0.1f, middle, {0, 0}, &other, ETouchType::None},
      {"long press on the guide's object", 0.7f, middle, {0, 0}, &ball, ETouchType::None},
  };
  for (const auto& test : cases) {
    finder.GuideGO = test.guided;
    std::vector<ETouchType> found;
    const auto frame = [&] {
      Run(0);
      const ETouchType type = finder.Click();
      if (type != ETouchType::None) found.push_back(type);
    };
    Input::FeedTouch(0, TouchPhase::Began, test.press);
    frame();
    Input::FeedTouch(0, TouchPhase::Moved, test.press + test.slip);
    // Counts a frame as one sixtieth of a second, so a press of 0.7 seconds is polled about 42
    // times.
    for (float passed = 0; passed < test.seconds; passed += 1.0f / 60) frame();
    Input::FeedTouch(0, TouchPhase::Ended, test.press + test.slip);
    frame();
    // One more frame after the finger is lifted shows that the touch is not reported a second
    // time.
    frame();
    const auto expected = test.expected == ETouchType::None
                              ? std::vector<ETouchType>()
                              : std::vector<ETouchType>{test.expected};
    EXPECT_EQ(found, expected) << test.name;
  }
}

TEST_F(StageToolsTest, PodiumSceneFollowsItsEvents) {
  SceneObject& bus = SceneObject::Create("bus");
  bus.AddComponent<core::EventBusObj>().MyEventBus = &bus.AddComponent<core::EngineEventBus>();
  Show(R"(<TrackMap/><Object name="podiumTeam"/><Object name="podiumThreeAndOther"/>
          <Object name="sceneRenderer"><MeshRenderer/></Object>)");
  // The order matters: None comes after Team and must leave the scene as it was, while PlayerOnly
  // hides both podiums.
  const std::tuple<HomeMapPodiumType, bool, bool> steps[] = {
      {HomeMapPodiumType::Team, true, false},
      {HomeMapPodiumType::None, true, false},
      {HomeMapPodiumType::TopThree, false, true},
      {HomeMapPodiumType::PlayerOnly, false, false}};
  for (const auto& [type, team, three] : steps) {
    core::Bus().Publish(EventTrackMapPodiumChange{type});
    EXPECT_EQ(screen->Find("podiumTeam")->IsActive(), team);
    EXPECT_EQ(screen->Find("podiumThreeAndOther")->IsActive(), three);
  }
  Material& floor = Material::Create();
  core::Bus().Publish(EventTrackMapMaterialChange{&floor});
  // An event without a material must keep the floor that was set before it.
  core::Bus().Publish(EventTrackMapMaterialChange{});
  EXPECT_EQ(Find<MeshRenderer>("sceneRenderer").materials.at(0), &floor);
}

TEST_F(StageToolsTest, CommentaryLineIsAsHighAsItsText) {
  Show("");
  auto& line = Instantiate(*FindTemplate<BroadcastItem>("Race/commentary_line"), screen.Get());
  Graphic& text = *line.GetObject().Find("broadcastDetail")->GetComponent<Graphic>();
  line.SetDetail("Pip!", 1);
  const float low = line.GetTransformRect().height;
  line.SetGray();
  EXPECT_LT(text.GetColor().r, 1);
  // A new text also has to undo the gray, since the same line is used again here.
  line.SetDetail("Pip flies past Bruno, past Clover and past Momo, and the hill has only begun!",
                 1);
  EXPECT_GT(line.GetTransformRect().height, low * 1.5f);
  EXPECT_EQ(text.GetColor(), Color());
}

}  // namespace
}  // namespace racer::race
