#include <iostream>

#include "app/game.h"
#include "app/options.h"
#include "app/pictures.h"
#include "app/race_show.h"
#include "engine/base/log.h"
#include "engine/loop/engine.h"
#include "engine/render/picture.h"
#include "engine/scenery/theme.h"

namespace racer::app {

using namespace engine;

namespace {

void DrawTour(const std::filesystem::path& folder, const Options& options) {
  std::filesystem::create_directories(folder);
  Game(MakePictureHost(options.size), options.server).DrawTour(folder);
  for (const char* theme : {"Farm", "Wild", "Ice", "City", "Sweet", "Arena"}) {
    Engine engine(MakePictureHost(options.size));
    ShowRace(engine, *FindTheme(theme), 30);
    const std::filesystem::path file = folder / fmt::format("race-{}.png", theme);
    SavePng(ReadScreen(), file);
    std::cout << file.string() << std::endl;
  }
}

void Play(const Options& options) {
  Game(MakeWindowHost("Racer", options.size), options.server).Play();
}

bool HasDisplay() { return std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY"); }

int Run(int count, char** arguments) {
  const auto options = Options::Parse(count, arguments);
  if (!options) {
    std::cerr << Options::Usage;
    return 2;
  }
  if (!options->picture.empty()) {
    DrawPicture(*options);
  } else if (!options->tour.empty()) {
    DrawTour(options->tour, *options);
  } else if (HasDisplay()) {
    Play(*options);
  } else {
    std::cout << "There is no display: drawing a tour instead.\n";
    DrawTour("pictures", *options);
  }
  return 0;
}

}  // namespace
}  // namespace racer::app

int main(int count, char** arguments) {
  try {
    return racer::app::Run(count, arguments);
  } catch (const std::exception& error) {
    racer::engine::LogError(error.what());
    return 1;
  }
}
