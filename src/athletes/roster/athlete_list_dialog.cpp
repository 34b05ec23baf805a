#include "athletes/roster/athlete_list_dialog.h"

#include "athletes/roster/athlete_list_panel.h"
#include "athletes/roster/athlete_screens.h"
#include "core/services/context.h"
#include "net/analytics/page_open_report.h"
#include "roster/athletes/athlete.h"
#include "roster/model/sub_scene_athlete.h"

namespace racer::athletes {

RACER_COMPONENT(AthleteListDialog);

void AthleteListDialog::OnCreated() {
  HomePanelBase::OnCreated();
  athleteListPanel->onItemClick = [this](std::int32_t id) { ChangeDetail(id); };
  auto& listener = core::Context::Services<roster::Athlete>().Listener;
  refresh.Follow(*this, [this] { athleteListPanel->ShowRoster(); });
  refresh.Follow(listener.AthleteAdded);
  refresh.Follow(listener.AthleteDeleted);
  refresh.Follow(listener.AthleteInfoChange);
}

void AthleteListDialog::Open() {
  HomePanelBase::Open();
  net::PageOpenReport::Report(net::PageOpenEvent::AnimalList);
  athleteListPanel->ShowRoster();
  athleteListPanel->PopIn();
}

void AthleteListDialog::ChangeDetail(std::int32_t athleteId) {
  if (const auto stage = roster::SubSceneAthlete::Instance()) {
    stage->ChangeCameraPos(roster::HomeCameraPos::BigCentorUp2, 0, {});
  }
  AthleteDetailDialogCtx context;
  context.AthleteId = athleteId;
  context.AthleteList = athleteListPanel->SortList;
  core::Open<AthleteDetailDialog>(std::move(context));
}

}  // namespace racer::athletes
