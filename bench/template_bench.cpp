// How long it takes to put a dialog of 100 objects on the screen, copied from its template, against
// the limit of a millisecond and against making the same objects by hand.
#include <benchmark/benchmark.h>

#include "engine/data/authored_event.h"
#include "engine/data/templates.h"
#include "engine/loop/engine.h"
#include "engine/scene/copy.h"
#include "engine/scene/rect_transform.h"

namespace racer::engine {
namespace {

// As many members as a button or a text has.
class Widget : public Component {
 public:
  Color color, outline;
  std::string style, term;
  float size = 12, spacing = 1, width = 0;
  int lines = 0, order = 0;
  bool isWrapped = true, isPressed = false;
  Vector4 border{0};
  Ref<SceneObject> icon;
  Ref<Widget> label;
  std::vector<Ref<SceneObject>> states;
  AuthoredEvent<> click;

  void Close() {}
  BOOST_DESCRIBE_CLASS(Widget, (Component),
                       (color, outline, style, term, size, spacing, width, lines, order, isWrapped,
                        isPressed, border, icon, label, states, click, Close),
                       (), ())
};
RACER_COMPONENT(Widget);

SceneObject* MakeDialog() {
  std::string xml = "<Object name='dialog' rect='stretch'><Widget/>";
  for (int i = 0; i < 33; ++i) {
    xml += R"xml(
      <Object name="row" rect="top 900x140 y=-20"><Widget style="card" click="Close"/>
        <Object name="icon" rect="left 100x100"><Widget color="#FF8800"/></Object>
        <Object name="label"><Widget style="a text style" term="label_of_the_row"/></Object>
      </Object>)xml";
  }
  std::vector<std::string> problems;
  return ReadTemplate(xml + "</Object>", "dialog", problems);
}

void CopyDialog(benchmark::State& state) {
  Engine engine(MakeNullHost());
  SceneObject* source = MakeDialog();
  for (auto _ : state) {
    SceneObject& copy = Instantiate(*source);
    state.PauseTiming();
    Destroy(&copy);
    FreeDestroyedObjects();
    state.ResumeTiming();
  }
  Destroy(source);
}
BENCHMARK(CopyDialog)->Unit(benchmark::kMicrosecond);

void MakeByHand(benchmark::State& state) {
  Engine engine(MakeNullHost());
  for (auto _ : state) {
    SceneObject& root = SceneObject::CreateRect("dialog");
    for (int i = 0; i < 99; ++i) SceneObject::CreateRect("row", &root).AddComponent<Widget>();
    state.PauseTiming();
    Destroy(&root);
    FreeDestroyedObjects();
    state.ResumeTiming();
  }
}
BENCHMARK(MakeByHand)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace racer::engine

BENCHMARK_MAIN();
