#include <iostream>

#include "app/options.h"
#include "app/stage.h"
#include "engine/base/log.h"
#include "engine/data/templates.h"
#include "engine/loop/engine.h"
#include "engine/render/picture.h"
#include "engine/scene/copy.h"

namespace racer::app {

using namespace engine;

namespace {

void RunFor(Engine& engine, double seconds) {
  constexpr double Frame = 1.0 / 60;
  // What a frame creates shows from the next one on.
  for (double passed = -2 * Frame; passed < seconds; passed += Frame) engine.RunFrame(Frame);
}

void DrawPicture(const Options& options) {
  Engine engine(MakeOffscreenHost(options.size));
  const SceneObject* source = FindTemplate(options.picture);
  if (!source) throw std::runtime_error("there is no template named " + options.picture);
  PutOnStage(Instantiate(*source));
  RunFor(engine, options.seconds);
  SavePng(ReadScreen(), options.out);
}

int Run(int count, char** arguments) {
  const auto options = Options::Parse(count, arguments);
  if (!options) {
    std::cerr << Options::Usage;
    return 2;
  }
  if (!options->picture.empty()) DrawPicture(*options);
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
