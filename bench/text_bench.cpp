// Compares the layout of many short texts with measuring only their characters in the font library.
// Prints the ratios, and fails if a ratio exceeds its limit.
#include <fmt/core.h>
#include <ft2build.h>

#include FT_FREETYPE_H

#include "bench/measure.h"
#include "engine/loop/engine.h"
#include "engine/text/text_layout.h"
#include "engine/text/text_mesh.h"

namespace racer::engine {
namespace {

using namespace bench;

constexpr int Texts = 500;
constexpr const char* HouseFont = "/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf";

// The run changes the number in the text, so a later run cannot reuse the layout of the one
// before. Index 2 in run 5 gives "Starter 79", from 2 * 37 + 5.
std::string MakeText(int index, int run) {
  constexpr std::array words{"Summer Pass", "Silver League", "Starter", "Power", "Boutique"};
  return fmt::format("{} {}", words[index % words.size()], index * 37 + run);
}

float MeasureCharacters(FT_Face face, const std::string& text) {
  float width = 0;
  for (const char c : text) {
    FT_Load_Char(face, c, FT_LOAD_NO_HINTING);
    // FreeType gives the advance in 64ths of a pixel, so 640 means 10 pixels.
    width += face->glyph->advance.x / 64.0f;
  }
  return width;
}

void Compare() {
  const TextFormat format{.size = 30, .weight = FontWeight::Bold};
  std::vector<TextLayout> layouts(Texts);
  GraphicMesh mesh;
  const auto layOut = [&](int run) {
    for (int i = 0; i < Texts; ++i) {
      layouts[i].Set(MakeText(i, run), format);
      layouts[i].Arrange({0, 0, 400, 50});
    }
  };
  // Uses the layouts that the last call of layOut left behind, so it must be measured after it.
  // Clearing the mesh first keeps it from growing with each run.
  const auto draw = [&](int) {
    mesh.Clear();
    for (const TextLayout& layout : layouts) AddText(mesh, layout, {.outline = 3});
  };
  FT_Library library = nullptr;
  FT_Face face = nullptr;
  FT_Init_FreeType(&library);
  if (FT_New_Face(library, HouseFont, 0, &face)) throw std::runtime_error("no house font");
  FT_Set_Pixel_Sizes(face, 0, 30);
  float width = 0;
  // Creates its texts inside the measured function, as layOut does, so that both sides of the
  // ratio bear the cost of formatting.
  const double measured = MeasureTime([&](int run) {
    for (int i = 0; i < Texts; ++i) width += MeasureCharacters(face, MakeText(i, run));
  });
  const double laidOut = MeasureTime(layOut);
  const double drawn = MeasureTime(draw);
  // Ignores the run and always passes 0, so repeated calls set the same texts again. This shows
  // what a layout costs when nothing has changed.
  const double unchanged = MeasureTime([&](int) { layOut(0); });
  fmt::print("{} texts: layout {:.0f} us, quads {:.0f} us, measuring characters {:.0f} us\n", Texts,
             laidOut * 1e6, drawn * 1e6, measured * 1e6);
  Report("time for layout / for measuring characters", laidOut / measured, 1);
  Report("time for quads / for measuring characters", drawn / measured, 1);
  Report("time for unchanged layout / for measuring", unchanged / measured, 0.2);
}

}  // namespace
}  // namespace racer::engine

int main() {
  const racer::engine::Engine engine(racer::engine::MakeNullHost());
  racer::engine::Compare();
  return racer::engine::isWithinLimits ? 0 : 1;
}
