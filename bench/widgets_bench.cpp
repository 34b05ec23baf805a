// Measures a screen with many widgets and bouncing balls, while a list of 1,000 rows scrolls.
#include <fmt/core.h>

#include <fstream>
#include <iostream>
#include <sstream>

#include "bench/measure.h"
#include "engine/animation/animator.h"
#include "engine/audio/audio_source.h"
#include "engine/data/assets.h"
#include "engine/data/templates.h"
#include "engine/loop/engine.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_content.h"
#include "engine/widgets/list_view.h"
#include "ui/widgets/tab_button_hub.h"

namespace racer::ui {
namespace {

using namespace bench;

using namespace engine;

constexpr int Friends = 1000;

class FriendRow : public Component {
 public:
  Ref<Text> title;

 private:
  BOOST_DESCRIBE_CLASS(FriendRow, (Component), (title), (), ())
};
RACER_COMPONENT(FriendRow);

class DemoScreen : public Component {
 public:
  Ref<ListView> list;
  Ref<SceneObject> ball, ground, runners;

  // The names have to exist before the list gets its function and its count, because ShowFriend
  // reads names by index without checking it.
  void OnCreated() override {
    for (int i = 0; i < Friends; ++i) names.push_back(fmt::format("Runner {}", i + 1));
    list->bind = Bind<&DemoScreen::ShowFriend>(this);
    list->SetCount(Friends);
    for (Animator* runner : runners->GetComponentsInChildren<Animator>()) runner->Play("Run");
    for (int i = 0; i < 6; ++i) DropBall();
    ShowGround();
  }
  // Fills a row object for the given item. Item 0 shows "Runner 1", since the names count from
  // one.
  void ShowFriend(SceneObject& row, int item) {
    row.GetComponent<FriendRow>()->title->SetText(names[item]);
  }
  void DropBall() {
    // The counter gives each ball its own number, so that the balls start at different places.
    const auto number = static_cast<float>(balls++);
    SceneObject& dropped = Instantiate(*ball, &GetObject());
    // The x position moves by 1.3 and wraps within -2.5 to 2.5, while each ball starts a quarter
    // higher than the one before. Ball 4 gets 5.2, which wraps to 0.2, so it starts at x = -2.3
    // and y = 3.
    dropped.GetTransform().SetPosition({std::fmod(number * 1.3f, 5.0f) - 2.5f, 2 + number / 4, 2});
    dropped.SetActive(true);
    dropped.GetComponent<RigidBody>()->AddImpulse({0.3f, 0, 0});
  }
  void Cheer() {
    GetObject().GetOrAddComponent<AudioSource>().PlayOneShot(
        FindAsset<AudioClip>("AudioClips/SFX_Pop_Bubble_Single_1"));
  }

 private:
  void ShowGround() {
    // Two triangles share the diagonal from corner 0 to corner 2, so the corners below must follow
    // the outline of the square.
    MeshData floor{.parts = {{0, 1, 2, 0, 2, 3}}};
    for (const Vector2& corner : {Vector2(-1, -1), Vector2(-1, 1), Vector2(1, 1), Vector2(1, -1)}) {
      floor.vertices.push_back({.position = Vector3(corner.x, 0, corner.y) * 60.0f});
    }
    MeshRenderer& renderer = ground->AddComponent<MeshRenderer>();
    renderer.mesh = &Mesh::Create(std::move(floor));
    renderer.materials = {&Material::Create({.color = {0.48f, 0.88f, 0.56f, 1}})};
  }

  std::vector<std::string> names;
  int balls = 0;

  BOOST_DESCRIBE_CLASS(DemoScreen, (Component), (list, ball, ground, runners, DropBall, Cheer), (),
                       ())
};
RACER_COMPONENT(DemoScreen);

SceneObject& ShowPage() {
  std::ostringstream text;
  // The path is relative, so the program must start in the directory that contains bench.
  text << std::ifstream("bench/widgets.xml").rdbuf();
  std::vector<std::string> problems;
  const SceneObject* source = ReadTemplate(text.str(), "widgets", problems);
  for (const std::string& problem : problems) std::cerr << problem << "\n";
  // A single problem ends the run even if a template came back, so that no incomplete page is
  // measured.
  if (!source || !problems.empty()) throw std::runtime_error("the page has errors");
  return Instantiate(*source);
}

// Scrolls through all rows twice. The first pass creates the objects that the second pass reuses,
// and only the second pass counts.
int Measure() {
  Engine engine(MakeNullHost());
  SceneObject& page = ShowPage();
  // The page must contain a TabButtonHub, a DemoScreen, a Canvas and an object named "runners",
  // because the results are used without a check.
  auto& tabs = *page.GetComponentInChildren<TabButtonHub>();
  tabs.Init();
  tabs.Select(0);
  ListView& list = *page.GetComponent<DemoScreen>()->list;
  page.Find("runners")->SetActive(false);
  CanvasContent& canvas = page.GetComponentInChildren<Canvas>()->GetContent();
  using Clock = std::chrono::steady_clock;
  std::chrono::duration<double, std::milli> longest{0};
  double allocated = 0;
  for (int pass = 0; pass < 2; ++pass) {
    list.JumpTo(0);
    // This frame handles the jump back to the first row before the counting starts.
    engine.RunFrame(1 / 60.0);
    const std::size_t before = allocations;
    longest = {};
    for (int frame = 0; frame < 2000; ++frame) {
      // Moves from 1 at frame 0 through 0.5 at frame 1000 to 0.0005 at the last frame, about half
      // a row per frame.
      list.GetScroll().SetVerticalPosition(1 - static_cast<float>(frame) / 2000);
      // The clock starts after the scroll position is set, so that call adds to the allocations
      // but not to the time.
      const auto start = Clock::now();
      engine.RunFrame(1 / 60.0);
      canvas.Refresh();
      // The type is given explicitly because the clock's difference has another duration type than
      // the milliseconds in `longest`.
      longest = std::max<decltype(longest)>(longest, Clock::now() - start);
    }
    allocated = static_cast<double>(allocations - before);
  }
  // The limit is one frame at 60 Hz, about 16.7 ms. The second pass may not allocate at all.
  Report("longest frame while scrolling, ms", longest.count(), 1000 / 60.0);
  Report("allocations while scrolling", allocated, 0);
  return isWithinLimits ? 0 : 1;
}

}  // namespace
}  // namespace racer::ui

int main() { return racer::ui::Measure(); }
