/*
 * Looks up the athlete in the athlete service to fill in its name and stars, and does so again
 * when the service reports a change of the same id.
 */
#include "athletes/widgets/athlete_info_panel.h"

#include "athletes/roster/athlete_screens.h"
#include "core/services/context.h"
#include "engine/text/text.h"
#include "net/config/boot_config_manager.h"
#include "roster/athletes/athlete.h"

namespace racer::athletes {

RACER_COMPONENT(AthleteInfoPanel);

void AthleteInfoPanel::OnCreated() {
  core::Context::Services<roster::Athlete>().Listener.AthleteInfoChange +=
      engine::Bind<&AthleteInfoPanel::OnInfoChange>(this);
}

void AthleteInfoPanel::RenameClick() {
  core::OpenOnce<AthleteRenameDialog>(AthleteRenameDialogContext{{}, athleteId});
}

void AthleteInfoPanel::Setup(std::int32_t id) {
  // Kept even if the athlete isn't found, so a later change event with this id can still fill the
  // panel.
  athleteId = id;
  const auto athlete = core::Context::Services<roster::Athlete>().Find(id);
  if (!athlete) return;
  nameText->SetText(athlete->GetDisplayName());
  // With 3 stars and 5 objects, 0 to 2 are shown and 3 and 4 are hidden.
  for (int i = 0; i < std::ssize(starArray); ++i) {
    starArray[i]->SetActive(i < athlete->BasicInfo.Star);
  }
  for (int i = 0; i < std::ssize(starContent); ++i) {
    starContent[i]->SetActive(i < net::BootConfigManager::Animal->MaxStar);
  }
}

}  // namespace racer::athletes
