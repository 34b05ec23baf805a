#pragma once

#include "athletes/training/training_screens.h"
#include "core/dialog/dialog.h"

namespace racer::engine {
class Icon;
class Text;
}  // namespace racer::engine

namespace racer::athletes {

class SelectAthleteItem;

class AthleteUpgradeTipDialog : public core::Dialog<UpgradeTipCtx> {
 public:
  void Show() override;
  void OnContinue();

 private:
  std::vector<engine::Ref<SelectAthleteItem>> athleteItems;  // now, and with the new star
  engine::Ref<engine::SceneObject> waring;                   // shown if the chance is not high
  engine::Ref<engine::Text> ratio;
  std::vector<engine::Color> ratioColor;  // [0] not high, [1] high
  engine::Ref<engine::Text> partnerCount;
  engine::Ref<engine::SceneObject> returnObj;
  engine::Ref<engine::Icon> returnIcon;
  engine::Ref<engine::Text> returnCount;

  BOOST_DESCRIBE_CLASS(AthleteUpgradeTipDialog, (Dialog<UpgradeTipCtx>), (OnContinue), (),
                       (athleteItems, waring, ratio, ratioColor, partnerCount, returnObj,
                        returnIcon, returnCount))
};

}  // namespace racer::athletes
