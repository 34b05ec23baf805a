#include "modes/novice/novice_race.h"

#include "athletes/roster/athlete.h"
#include "core/loading/platform_splash.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "modes/novice/novice_pipeline.h"

namespace racer::modes {

void NoviceRace::Start() {
  athletes::AthleteSelected::MainSelectAthletes = {
      core::Context::Services<athletes::Athlete>().MainAthleteId};
  if (const auto splash = core::PlatformSplash::Instance())
    splash->ShowNormalAutoLoading(engine::Localise("label_check_entry"), true);
  auto& flow = race::GameFlowManager::Instance();
  flow.Init(std::make_shared<NovicePipeline>(), std::make_shared<race::GameData>());
  flow.GameStart();
}

}  // namespace racer::modes
