/*
 * Holds a single start function, which Start calls if one is registered, and loads the camp when
 * the race is given up.
 */
#include "progression/guide/first_race.h"

#include "core/loading/platform_splash.h"
#include "ui/loading/scene_mag.h"

namespace racer::progression {

namespace {

using Action = void (*)();

// A local static is set up on first use, so registering during static initialization works in any
// order of .cpp files.
Action& GetRegisteredStart() {
  static Action start = nullptr;
  return start;
}

}  // namespace

bool FirstRace::RegisterStart(Action start) {
  GetRegisteredStart() = start;
  return true;
}

void FirstRace::Start(std::function<void()>) {
  if (const auto start = GetRegisteredStart()) start();
}

void FirstRace::GiveUp() {
  // A scene that is already current stays.
  if (ui::SceneMag::Instance().GetCurrent()) return;
  ui::SceneMag::Instance().LoadScene(ui::Scenes::c_Camp);
  if (const auto splash = core::PlatformSplash::Instance()) splash->EndNormalLoading();
}

}  // namespace racer::progression
