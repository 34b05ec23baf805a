#pragma once

#include "core/dialog/dialog.h"
#include "progression/career_road/career_road_screens.h"

namespace racer::progression {

class CareerRoadPanel;

class CareerRoadDialog : public core::Dialog<CareerRoadDialogContext> {
 public:
  void Show() override;
  // Closes the road and flies the rewards of the last race to their counters.
  void OnCloseClick();
  bool HandleBackEvent() override;

 protected:
  void ShowAppearance() override {}

 private:
  engine::Ref<CareerRoadPanel> playerLevelPanel;

  BOOST_DESCRIBE_CLASS(CareerRoadDialog, (Dialog<CareerRoadDialogContext>), (OnCloseClick), (),
                       (playerLevelPanel))
};

}  // namespace racer::progression
