#include "modes/novice/novice_race.h"

#include "core/loading/platform_splash.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "modes/novice/novice_pipeline.h"
#include "progression/guide/first_race.h"
#include "roster/athletes/athlete.h"

namespace racer::modes {

[[maybe_unused]] static const bool isTold = progression::FirstRace::Tell(&NoviceRace::Start);

void NoviceRace::Start() {
  roster::AthleteSelected::MainSelectAthletes = {
      core::Context::Services<roster::Athlete>().MainAthleteId};
  if (const auto splash = core::PlatformSplash::Instance())
    splash->ShowNormalAutoLoading(engine::Localise("label_check_entry"), true);
  auto& flow = race::GameFlowManager::Instance();
  flow.Init(std::make_shared<NovicePipeline>(), std::make_shared<race::GameData>());
  flow.GameStart();
}

}  // namespace racer::modes
