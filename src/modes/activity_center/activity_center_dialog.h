#pragma once

#include "ui/home/home_panel.h"

namespace racer::progression {
class ActivityEntryCreator;
}  // namespace racer::progression
namespace racer::modes {
class ActivityArenaItem;
}

namespace racer::modes {

// The home's events page: the arena and all activities that run now.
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
