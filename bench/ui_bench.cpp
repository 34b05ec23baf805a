// Measures the layout and batching of a screen with 500 texts and shapes, first after a change of
// all of them, then without any change.
#include <fmt/core.h>

#include "bench/measure.h"
#include "engine/loop/engine.h"
#include "engine/text/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_content.h"
#include "engine/ui/layout_groups.h"
#include "engine/ui/layout_system.h"
#include "engine/ui/shape.h"

namespace racer::engine {
namespace {

using namespace bench;

// Has 125 rows, each with a card, a chip and two texts.
class Screen {
 public:
  Screen() : engine(MakeNullHost()) {
    SceneObject& root = SceneObject::CreateRect("canvas");
    canvas = &root.AddComponent<Canvas>();
    VerticalLayout& column = root.AddComponent<VerticalLayout>();
    column.SetSpacing(4);
    column.SetControlsWidth(true);
    column.SetExpandsWidth(true);
    for (int i = 0; i < 125; ++i) AddRow(root);
    // Does the first layout here, so that the measurements start with a finished screen.
    Refresh();
  }

  // The layout comes first, because the content depends on the sizes and positions that it sets.
  void Refresh() {
    LayoutSystem::Instance().LayOutChanges();
    canvas->GetContent().Refresh();
  }

  // Consecutive steps must differ in every element, or there would be less to update. Fill and
  // height alternate between even and odd steps. The number runs from 100 to 999 and then starts
  // again, so it always has three digits.
  void ChangeAll(int step) {
    const std::string fill = step % 2 ? "cream" : "sand";
    for (Text* text : texts) text->SetText(fmt::format("Winner {}", 100 + step % 900));
    for (Shape* shape : shapes) shape->SetFill(fill);
    for (RectTransform* row : rows) row->SetHeight(step % 2 ? 11 : 12);
  }

 private:
  // Adds two shapes and two texts, so 125 rows make the 500 elements.
  void AddRow(SceneObject& parent) {
    SceneObject& row = SceneObject::CreateRect("row", &parent);
    HorizontalLayout& line = row.AddComponent<HorizontalLayout>();
    line.SetControlsWidth(true);
    line.SetControlsHeight(true);
    line.SetExpandsHeight(true);
    rows.push_back(row.GetRect());
    shapes.push_back(&row.AddComponent<Shape>());
    shapes.back()->SetStyle("row");
    for (int i = 0; i < 2; ++i) {
      texts.push_back(&SceneObject::CreateRect("text", &row).AddComponent<Text>());
    }
    shapes.push_back(&SceneObject::CreateRect("chip", &row).AddComponent<Shape>());
  }

  // Must stay the first member: it has to exist before the constructor creates objects, and it is
  // destroyed last.
  Engine engine;
  Canvas* canvas;
  std::vector<RectTransform*> rows;
  std::vector<Text*> texts;
  std::vector<Shape*> shapes;
};

// Returns the shortest time of many runs, because other programs can only make it longer.
template <class Prepare, class Action>
double Milliseconds(Prepare&& prepare, Action&& action) {
  double best = 1e9;
  for (int run = 0; run < 1000; ++run) {
    // Runs before the clock starts, so the cost of making the changes themselves is not measured.
    prepare(run);
    const auto start = std::chrono::steady_clock::now();
    action();
    const std::chrono::duration<double, std::milli> taken =
        std::chrono::steady_clock::now() - start;
    best = std::min(best, taken.count());
  }
  return best;
}

int Run() {
  Screen screen;
  const auto refresh = [&] { screen.Refresh(); };
  const double changed = Milliseconds([&](int run) { screen.ChangeAll(run); }, refresh);
  screen.Refresh();
  // Counts over all 1000 runs that follow, not per run, so a single allocation in any of them
  // exceeds the limit of 0. The refresh before it handles whatever is still pending from the
  // changes.
  const std::size_t before = allocations;
  const double unchanged = Milliseconds([](int) {}, refresh);
  const auto allocated = static_cast<double>(allocations - before);
  Report("after a change of all elements, ms", changed, 2);
  Report("without changes, ms", unchanged, 0.2);
  Report("without changes, allocations", allocated, 0);
  return isWithinLimits ? 0 : 1;
}

}  // namespace
}  // namespace racer::engine

int main() { return racer::engine::Run(); }
