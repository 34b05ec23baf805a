#pragma once

#include "home/panels/home_panel.h"

namespace racer::modes {
class ActivityArenaItem;
}

namespace racer::progression {

class ActivityEntryCreator;

// The events page of the home: the arena, and whatever runs now.
class ActivityCenterDialog : public home::HomePanelBase {
 public:
  void Open() override;

 private:
  engine::Ref<modes::ActivityArenaItem> arenaItem;
  engine::Ref<ActivityEntryCreator> activityEntryCreator;

  BOOST_DESCRIBE_CLASS(ActivityCenterDialog, (HomePanelBase), (), (),
                       (arenaItem, activityEntryCreator))
};

}  // namespace racer::progression
