#include "progression/guide/first_race.h"

#include "core/loading/platform_splash.h"
#include "modes/novice/novice_race.h"
#include "ui/loading/scene_mag.h"

namespace racer::progression {

void FirstRace::Start(std::function<void()>) { modes::NoviceRace::Start(); }

void FirstRace::GiveUp() {
  if (ui::SceneMag::Instance().GetCurrent()) return;
  ui::SceneMag::Instance().LoadScene(ui::Scenes::c_Camp);
  if (const auto splash = core::PlatformSplash::Instance()) splash->EndNormalLoading();
}

}  // namespace racer::progression
