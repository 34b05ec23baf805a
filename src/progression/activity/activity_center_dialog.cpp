#include "progression/activity/activity_center_dialog.h"

#include "progression/activity/activity_entry_creator.h"
#include "progression/analytics/page_open_report.h"

namespace racer::progression {

RACER_COMPONENT(ActivityCenterDialog);

void ActivityCenterDialog::Open() {
  HomePanelBase::Open();
  PageOpenReport::Report("open_event");
  activityEntryCreator->SetUp({});
}

}  // namespace racer::progression
