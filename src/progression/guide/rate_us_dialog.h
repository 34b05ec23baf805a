#pragma once

#include "core/dialog/dialog.h"
#include "progression/guide/guide_screens.h"

namespace racer::progression {

class RateUsDialog : public core::Dialog<> {
 public:
  void Show() override;
  void SelectStar(int count);
  // Opens the store page if all stars are selected, and the support page otherwise.
  void ClickRate();

 private:
  std::vector<engine::Ref<engine::SceneObject>> stars;
  int nowstar = 5;

  BOOST_DESCRIBE_CLASS(RateUsDialog, (Dialog<>), (SelectStar, ClickRate), (), (stars))
};

}  // namespace racer::progression
