/*
 * Registers samples that open the athlete screens. Those for the list and the details fill the
 * roster first, because the screens read their athletes from the Athlete service. The detail
 * samples share OpenDetails, and TryOn builds on it by clicking an item in the wardrobe a moment
 * later.
 */
#include "athletes/dress_up/dress_up_panel.h"
#include "athletes/roster/athlete_screens.h"
#include "core/dialog/dialog.h"
#include "core/dialog/samples.h"
#include "core/services/context.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/athlete_utils.h"
#include "roster/athletes/sample_roster.h"
#include "ui/home/home_ui.h"

namespace racer::athletes {

using roster::Athlete;
using roster::FillSampleRoster;
using roster::SampleAthlete;

namespace {

void OpenDetails(AthDetailTabType tab, std::int32_t star, std::int32_t lv) {
  FillSampleRoster(star, lv);
  AthleteDetailDialogCtx context;
  context.AthleteId = SampleAthlete;
  context.AthleteList = std::make_shared<roster::AthleteUtils::List>();
  // With the whole roster in the list, the player can step from SampleAthlete to every other
  // athlete.
  for (const auto& [id, athlete] : core::Context::Services<Athlete>().AthleteInfoDict) {
    context.AthleteList->push_back(athlete);
  }
  context.TabType = tab;
  core::Open<AthleteDetailDialog>(std::move(context));
}

// Tries on an item that is not owned, given its tab and position.
void TryOn(int tab, int number) {
  OpenDetails(AthDetailTabType::AthSkin, 3, 23);
  // Dereferenced at once, so the dialog must already count as open when OpenDetails returns.
  core::Dialog<>& dialog = *core::FindOpenNamed("AthleteDetailDialog");
  // The delay gives the wardrobe time to appear. The items are looked up only after the click on
  // their tab, since that decides which ones are there.
  engine::DelayedCall(dialog, 0.2f, [&dialog, tab, number] {
    engine::Ref(dialog.GetComponentInChildren<DressUpPanel>())->OnTabClick(tab);
    // Counts from zero, so 8 means the ninth item found.
    dialog.GetComponentsInChildren<DressUpItem>().at(number)->OnItemClick();
  });
}

}  // namespace

RACER_SAMPLE(AthleteListDialog) {
  FillSampleRoster();
  ui::HomeUI::InsHome()->ModuleShowImmediately(net::ModuleType::AthleteList);
}
RACER_SAMPLE(AthleteListDialog, Thousand) {
  FillSampleRoster(3, 23, 1000);
  ui::HomeUI::InsHome()->ModuleShowImmediately(net::ModuleType::AthleteList);
}
RACER_SAMPLE(AthleteDetailDialog) { OpenDetails(AthDetailTabType::AthAttr, 3, 23); }
RACER_SAMPLE(AthleteDetailDialog, Champion) { OpenDetails(AthDetailTabType::AthAttr, 7, 60); }
RACER_SAMPLE(AthleteDetailDialog, Career) { OpenDetails(AthDetailTabType::AthCareer, 3, 23); }
RACER_SAMPLE(AthleteDetailDialog, Wardrobe) { OpenDetails(AthDetailTabType::AthSkin, 3, 23); }

RACER_SAMPLE(AthleteDetailDialog, Boutique) { TryOn(0, 1); }
RACER_SAMPLE(AthleteDetailDialog, Price) { TryOn(1, 8); }

RACER_SAMPLE(AthleteRenameDialog) {
  const auto& athletes = core::Context::Services<Athlete>().AthleteInfoDict;
  core::Open<AthleteRenameDialog>(AthleteRenameDialogContext{{}, athletes.begin()->first});
}

}  // namespace racer::athletes
