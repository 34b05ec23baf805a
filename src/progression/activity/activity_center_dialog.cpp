/*
 * Opens the page through its base class and reports the opening, then fills the arena entry from
 * the arena manager's data and has the entry creator set up the other activities.
 */
#include "progression/activity/activity_center_dialog.h"

#include "core/services/context.h"
#include "modes/arena/arena_manager.h"
#include "modes/shared/activity_arena_item.h"
#include "progression/activity/activity_entry_creator.h"
#include "progression/analytics/page_open_report.h"

namespace racer::progression {

RACER_COMPONENT(ActivityCenterDialog);

void ActivityCenterDialog::Open() {
  HomePanelBase::Open();
  PageOpenReport::Report(PageOpenEvent::Event);
  arenaItem->Setup(core::Context::Services<modes::ArenaManager>().ArenaData, {});
  activityEntryCreator->SetUp({});
}

}  // namespace racer::progression
