#include "athletes/roster/athlete_list_dialog.h"

#include "athletes/model/sub_scene_athlete.h"
#include "athletes/roster/athlete.h"
#include "athletes/roster/athlete_list_panel.h"
#include "athletes/roster/athlete_screens.h"
#include "core/services/context.h"
#include "progression/analytics/page_open_report.h"

namespace racer::athletes {

RACER_COMPONENT(AthleteListDialog);

void AthleteListDialog::Open() {
  HomePanelBase::Open();
  progression::PageOpenReport::Report(progression::PageOpenEvent::AnimalList);
  AthleteListPanel::List roster;
  for (const auto& [id, athlete] : core::Context::Services<Athlete>().AthleteInfoDict) {
    roster.push_back(athlete);
  }
  athleteListPanel->Setup(std::move(roster), [this](std::int32_t id) { ChangeDetail(id); });
}

void AthleteListDialog::ChangeDetail(std::int32_t athleteId) {
  if (const auto stage = SubSceneAthlete::Instance()) {
    stage->ChangeCameraPos(HomeCameraPos::BigCentorUp2, 0, {});
  }
  AthleteDetailDialogCtx context;
  context.AthleteId = athleteId;
  context.AthleteList = athleteListPanel->SortList;
  core::Open<AthleteDetailDialog>(std::move(context));
}

}  // namespace racer::athletes
