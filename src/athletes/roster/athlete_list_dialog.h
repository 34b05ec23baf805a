#pragma once

#include "core/events/auto_refresh.h"
#include "ui/home/home_panel.h"

namespace racer::athletes {

class AthleteListPanel;

// The roster, a tab of the home.
class AthleteListDialog : public ui::HomePanelBase {
 public:
  void Open() override;
  void OnCreated() override;

 private:
  void ChangeDetail(std::int32_t athleteId);

  engine::Ref<AthleteListPanel> athleteListPanel;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(AthleteListDialog, (HomePanelBase), (), (), (athleteListPanel))
};

}  // namespace racer::athletes
