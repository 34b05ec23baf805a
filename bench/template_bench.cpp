// Measures how long it takes to copy a dialog of 100 objects from its template, which should take
// at most a millisecond. For comparison, also reads the template and creates the objects by hand.
#include <benchmark/benchmark.h>

#include "engine/data/localised_text.h"
#include "engine/data/templates.h"
#include "engine/loop/engine.h"
#include "engine/scene/copy.h"
#include "engine/scene/rect_transform.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"

namespace racer::engine {
namespace {

// Makes one root and 33 rows of three objects each (the row, its icon and its label), so 1 + 33 *
// 3 = 100. A template with problems throws, so that an incomplete dialog is not measured.
SceneObject* MakeDialog() {
  std::string xml = "<Object name='dialog' rect='stretch'><Canvas/>";
  for (int i = 0; i < 33; ++i) {
    xml += R"xml(
      <Object name="row" rect="top 900x140 y=-20"><Shape style="row"/>
        <Object name="icon" rect="left 100x100"><Icon name="coins"/></Object>
        <Object name="label">
          <Text style="label"/>
          <LocalisedText term="announcer_1" arguments="Oslo"/>
        </Object>
      </Object>)xml";
  }
  std::vector<std::string> problems;
  SceneObject* dialog = ReadTemplate(xml + "</Object>", "dialog", problems);
  if (!problems.empty()) throw std::runtime_error(problems[0]);
  return dialog;
}

void CopyDialog(benchmark::State& state) {
  Engine engine(MakeNullHost());
  SceneObject* source = MakeDialog();
  for (auto _ : state) {
    SceneObject& copy = Instantiate(*source);
    // Only the copying is timed. The copy is still destroyed and freed in each iteration, or
    // objects would pile up as the benchmark repeats.
    state.PauseTiming();
    Destroy(&copy);
    FreeDestroyedObjects();
    state.ResumeTiming();
  }
  Destroy(source);
}
BENCHMARK(CopyDialog)->Unit(benchmark::kMicrosecond);

// Unlike the other two benchmarks, this one also times the destruction, as well as assembling the
// XML string.
void ReadDialog(benchmark::State& state) {
  Engine engine(MakeNullHost());
  for (auto _ : state) {
    Destroy(MakeDialog());
    FreeDestroyedObjects();
  }
}
BENCHMARK(ReadDialog)->Unit(benchmark::kMicrosecond);

// Creates the same 100 objects with their shapes, icons and texts through direct calls. It sets no
// positions or sizes and adds no canvas, so it shows the cost of the objects and components alone.
void MakeByHand(benchmark::State& state) {
  Engine engine(MakeNullHost());
  for (auto _ : state) {
    SceneObject& root = SceneObject::CreateRect("dialog");
    for (int i = 0; i < 33; ++i) {
      SceneObject& row = SceneObject::CreateRect("row", &root);
      row.AddComponent<Shape>().SetStyle("row");
      SceneObject::CreateRect("icon", &row).AddComponent<Icon>().SetIcon("coins");
      SceneObject& label = SceneObject::CreateRect("label", &row);
      label.AddComponent<Text>().SetStyle("label");
      label.AddComponent<LocalisedText>().SetTerm("announcer_1", {"Oslo"});
    }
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
