#pragma once

#include "ui/home/home_panel.h"

namespace racer::progression {
class ActivityEntryCreator;
}  // namespace racer::progression
namespace racer::modes {
class ActivityArenaItem;
}

namespace racer::modes {

// The events page of the home: the arena, and whatever runs now.
class ActivityCenterDialog : public ui::HomePanelBase {
 public:
  void Open() override;

 private:
  engine::Ref<modes::ActivityArenaItem> arenaItem;
  engine::Ref<progression::ActivityEntryCreator> activityEntryCreator;

  BOOST_DESCRIBE_CLASS(ActivityCenterDialog, (HomePanelBase), (), (),
                       (arenaItem, activityEntryCreator))
};

}  // namespace racer::modes
