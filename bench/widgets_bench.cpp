// The widget kit at work. Draws the pages of bench/kit/ to pictures:
//   widgets_bench FOLDER
#include <fmt/core.h>

#include <fstream>
#include <iostream>
#include <sstream>

#include "engine/data/templates.h"
#include "engine/loop/engine.h"
#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/scene/copy.h"
#include "ui/widgets/tab_button_hub.h"

namespace racer::engine {
namespace {

const std::filesystem::path PagesFolder = "bench/kit";

SceneObject& Show(const std::filesystem::path& page) {
  std::ostringstream text;
  text << std::ifstream(page).rdbuf();
  std::vector<std::string> problems;
  const SceneObject* source = ReadTemplate(text.str(), page.filename().string(), problems);
  for (const std::string& problem : problems) std::cerr << problem << "\n";
  if (!source || !problems.empty()) throw std::runtime_error("the page has mistakes");
  return Instantiate(*source);
}

// What code does on a real screen.
void Prepare(SceneObject& page) {
  for (ui::TabButtonHub* tabs : page.GetComponentsInChildren<ui::TabButtonHub>()) {
    tabs->Init();
    tabs->Select(0);
  }
  for (const char* state : {"chosen", "resting", "notOwned"}) {
    const SceneObject* card = page.Find(std::string(state) + "Card");
    if (card) card->Find(state)->SetActive(true);
  }
}

void DrawPages(const std::filesystem::path& folder) {
  for (const auto& entry : std::filesystem::directory_iterator(PagesFolder)) {
    Engine engine(MakeOffscreenHost());
    Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
    camera.isOrthographic = true;
    Prepare(Show(entry.path()));
    for (int frame = 0; frame < 3; ++frame) engine.RunFrame(1 / 60.0);
    SavePng(ReadScreen(), folder / entry.path().stem().concat(".png"));
  }
}

}  // namespace
}  // namespace racer::engine

int main(int count, char** arguments) {
  if (count > 1) racer::engine::DrawPages(arguments[1]);
}
