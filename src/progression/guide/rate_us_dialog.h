#pragma once

#include "core/dialog/dialog.h"
#include "progression/guide/guide_screens.h"

namespace racer::progression {

class RateUsDialog : public core::Dialog<> {
 public:
  void Show() override;
  void SelectStar(int count);
  // All stars lead to the store's page, fewer to the support.
  void ClickRate();

 private:
  std::vector<engine::Ref<engine::SceneObject>> stars;
  int nowstar = 5;

  BOOST_DESCRIBE_CLASS(RateUsDialog, (Dialog<>), (SelectStar, ClickRate), (), (stars))
};

}  // namespace racer::progression
