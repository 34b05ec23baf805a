/*
 * Checks how scenes replace and join each other, how they are built and destroyed over several
 * frames, and how pending loads are cancelled. Small templates stand for the scenes, and Stage
 * sums up what is visible and how many objects still exist, so each expected text captures one
 * moment of a change. The number of frames run between two checks is therefore part of what is
 * tested. One test uses a host of its own to look at the frames as they are presented.
 */
#include "ui/loading/scene_mag.h"

#include "engine/host/host.h"
#include "engine/scene/transform.h"
#include "support/engine_test.h"
#include "support/temporary_asset.h"

namespace racer::ui {
namespace {

using engine::Scene;
using engine::SceneObject;

// Remembers whether its OnFirstFrame has run, which lets FrameCounter recognize a picture shown
// too early.
class Actor : public engine::Component {
 public:
  void OnFirstFrame() override { hasBegun = true; }
  bool hasBegun = false;
  BOOST_DESCRIBE_CLASS(Actor, (Component), (), (), ())
};
RACER_COMPONENT(Actor);

// Counts the frames that show an actor, separately for those before its OnFirstFrame.
class FrameCounter : public engine::Host {
 public:
  void PumpEvents() override {}
  void Present() override {
    for (const SceneObject* root : Scene::Instance().GetRoots()) {
      for (const Actor* actor : root->GetComponentsInChildren<Actor>()) {
        ++(actor->hasBegun ? pictures : earlyPictures);
      }
    }
  }
  bool HasGraphics() const override { return false; }
  engine::Vector2 GetScreenSize() const override { return {1080, 1920}; }
  std::string GetClipboard() const override { return {}; }
  void SetClipboard(const std::string&) override {}

  int pictures = 0, earlyPictures = 0;
};

// The root of each scene has the scene's name, so that Stage can list what is loaded.
class SceneMagTest : public test::EngineTest {
 protected:
  SceneMag& Mag() { return SceneMag::Instance(); }
  // Returns the visible roots and, in brackets, the number of all objects that still exist.
  std::string Stage() {
    // Counts a root and its direct children, which is enough because the templates here are no
    // deeper. "Main Camp [5]" is Main with 1 object and Camp with 4. A hidden root adds to the
    // number but not to the names, and persistent objects are left out.
    std::string shown;
    std::size_t objects = 0;
    for (const SceneObject* root : Scene::Instance().GetRoots()) {
      if (root->IsPersistent()) continue;
      if (root->IsActive()) shown += root->GetName() + " ";
      objects += 1 + root->GetChildren().size();
    }
    return fmt::format("{}[{}]", shown, objects);
  }
  // Gives an empty text when there is no current scene.
  std::string NameOfCurrent() {
    return Mag().GetCurrent() ? Mag().GetCurrent()->GetName() : std::string();
  }

  test::TemporaryAsset main{"templates/Main.xml", "<Object name='Main'/>"};
  test::TemporaryAsset camp{
      "templates/Scenes/Camp.xml",
      "<Object name='Camp' position='1,2,3'><Object name='a'/><Object name='b'/>"
      "<Object name='c'/></Object>"};
  test::TemporaryAsset run{"templates/Scenes/RunCamp.xml", "<Object name='Run'><Object/></Object>"};
  test::TemporaryAsset track{"templates/Scenes/TrackMap.xml", "<Object name='Track'/>"};
};

TEST_F(SceneMagTest, RaceReplacesHomeAndHomeReturns) {
  int loaded = 0;
  std::function<void()> enterHome = [&] {
    ++loaded;
    Mag().LoadScene(Scenes::c_Camp);
  };
  Mag().LoadEngineMainScene(enterHome);
  RunFrames(3);
  EXPECT_EQ(Stage(), "Main Camp [5]");
  // Loading the main scene again removes the home scene. This call passes no callback, so the
  // number of entries stays at 1.
  Mag().LoadEngineMainScene();
  RunFrames(2);
  EXPECT_EQ(Stage(), "Main [1]");
  EXPECT_EQ(loaded, 1);

  Mag().LoadScene(Scenes::c_Camp);
  RunFrames(2);
  // Camp has 4 objects and loses one at once, which with Main leaves 4 in total. A frame later 2
  // of them remain beside Main, Run with its child and Track, which makes 6. Two more frames
  // remove those.
  EXPECT_TRUE(Mag().LoadScene(Scenes::c_RunCamp));
  EXPECT_TRUE(Mag().AddScene(Scenes::m_TrackMap));
  // The home scene disappears at once, but is destroyed one part per frame.
  EXPECT_EQ(Stage(), "Main [4]");
  RunFrames(1);
  EXPECT_EQ(Stage(), "Main Run Track [6]");
  RunFrames(2);
  EXPECT_EQ(Stage(), "Main Run Track [4]");
  EXPECT_EQ(NameOfCurrent(), "Run");

  Mag().LoadScene(Scenes::c_Camp);
  RunFrames(5);
  EXPECT_EQ(Stage(), "Main Camp [5]");
}

struct WatchedSceneTest : test::EngineTest {
  // The base class takes ownership of the host, and the reference is kept to read the counts. The
  // default argument lets the test framework construct the fixture without arguments.
  explicit WatchedSceneTest(FrameCounter* host = new FrameCounter())
      : EngineTest(std::unique_ptr<engine::Host>(host)), frameCounter(*host) {}
  const FrameCounter& frameCounter;
};

TEST_F(WatchedSceneTest, NoSceneIsShownBeforeOnFirstFrame) {
  const test::TemporaryAsset camp{"templates/Scenes/Camp.xml",
                                  "<Object name='Camp'><Actor/></Object>"};
  SceneMag::Instance().LoadScene(Scenes::c_Camp);
  RunFrames(4);
  // Without this check the next one would also pass if the actor never appeared at all.
  EXPECT_GT(frameCounter.pictures, 0);
  EXPECT_EQ(frameCounter.earlyPictures, 0);
}

// The first frame makes the hidden root and one child, and each of the next two adds a child. The
// scene becomes visible in the fourth frame, when it is complete, with its position and the order
// of its children as in the template.
TEST_F(SceneMagTest, LargeScenesLoadOnePartPerFrame) {
  Mag().isAsync = true;
  Mag().LoadScene(Scenes::c_Camp);
  RunFrames(1);
  EXPECT_EQ(Stage(), "[2]");
  RunFrames(2);
  EXPECT_EQ(Stage(), "[4]");
  RunFrames(1);
  EXPECT_EQ(Stage(), "Camp [4]");
  EXPECT_EQ(Mag().GetCurrent()->GetTransform().GetPosition(), engine::Vector3(1, 2, 3));
  EXPECT_EQ(Mag().GetCurrent()->GetChildren()[1]->GetName(), "b");
}

TEST_F(SceneMagTest, EarlierSceneStaysUntilNextUnload) {
  Mag().LoadScene(Scenes::c_Camp);
  RunFrames(1);
  // With true the scene stays visible and a second one can be added beside it. The next unload
  // without it removes both, so the 8 objects go down to 0.
  Mag().UnloadCurrentScene(true);
  EXPECT_EQ(Stage(), "Camp [4]");
  EXPECT_TRUE(Mag().AddScene(Scenes::c_Camp));
  RunFrames(1);
  EXPECT_EQ(Stage(), "Camp Camp [8]");
  Mag().UnloadCurrentScene();
  RunFrames(10);
  EXPECT_EQ(Stage(), "[0]");

  std::string walk;
  // The scene given at the start has depth 1, and the scenes reached from it follow with depth 2.
  SceneMag::BFS({Scenes::c_Camp}, [&](const std::string& scene, int depth) {
    walk += fmt::format("{} {} ", depth, scene);
  });
  EXPECT_EQ(walk, "1 Scenes/Camp 2 Scenes/TrackMap 2 Scenes/RunCamp ");
}

// The second request takes the place of the first before a frame has run. Going back to Camp at
// this point throws, and must not disturb the load of RunCamp.
TEST_F(SceneMagTest, SceneLoadedLastStays) {
  Mag().LoadScene(Scenes::c_Camp);
  Mag().LoadScene(Scenes::c_RunCamp);
  EXPECT_THROW(Mag().LoadScene(Scenes::c_Camp), std::invalid_argument);
  RunFrames(5);
  EXPECT_EQ(Stage(), "Run [2]");
}

TEST_F(SceneMagTest, ClearCancelsPendingLoads) {
  for (const bool isAsync : {false, true}) {
    Mag().isAsync = isAsync;
    Mag().LoadScene(Scenes::c_RunCamp);
    RunFrames(3);
    Mag().LoadScene(Scenes::c_Camp);
    // Lets the load get under way, so that Clear also has to remove a scene that is partly built.
    if (isAsync) RunFrames(2);
    Mag().Clear();
    EXPECT_FALSE(Mag().IsLoading());
    // A new load is accepted right after clearing. The 4 objects found later are those of this
    // load, with nothing left from the earlier ones.
    EXPECT_TRUE(Mag().LoadScene(Scenes::c_Camp));
    RunFrames(8);
    EXPECT_EQ(Stage(), "Camp [4]");
    Mag().Clear();
    RunFrames(5);
    EXPECT_EQ(Stage(), "[0]");
  }
}

// A path that is no scene throws, while adding a map without a current scene merely returns false.
// When the template of a scene cannot be had, the load has to end instead of staying pending, and
// leaves no objects behind.
TEST_F(SceneMagTest, RejectsInvalidScenes) {
  EXPECT_THROW(Mag().LoadScene("Dialogs/TipsDialog"), std::invalid_argument);
  EXPECT_FALSE(Mag().AddScene(Scenes::m_TrackMap));
  engine::SetAssetFile("templates/Scenes/Camp.xml", {});
  Mag().LoadScene(Scenes::c_Camp);
  RunFrames(2);
  EXPECT_FALSE(Mag().IsLoading());
  EXPECT_EQ(Stage(), "[0]");
}

}  // namespace
}  // namespace racer::ui
