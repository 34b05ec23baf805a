/*
 * Fills the events page each time it opens: after the base panel has opened, it reports the page
 * view, hands the arena manager's data to the arena item and sets up the activity entries.
 */
#include "modes/activity_center/activity_center_dialog.h"

#include "core/services/context.h"
#include "modes/arena/arena_manager.h"
#include "modes/shared/activity_arena_item.h"
#include "net/analytics/page_open_report.h"
#include "progression/activity/activity_entry_creator.h"

namespace racer::modes {

RACER_COMPONENT(ActivityCenterDialog);

void ActivityCenterDialog::Open() {
  HomePanelBase::Open();
  net::PageOpenReport::Report(net::PageOpenEvent::Event);
  arenaItem->Setup(core::Context::Services<modes::ArenaManager>().ArenaData, {});
  activityEntryCreator->SetUp({});
}

}  // namespace racer::modes
