#pragma once

#include "modes/activity_race/activity_pipeline.h"
#include "modes/shared/race_complete_dialog.h"
#include "race/results/complete_star.h"

namespace racer::modes {

// The result of an activity race: the rewards, whether it is a new record, and the player's medals,
// including new medals.
class ActivityCompleteDialog : public RaceCompleteDialog<ActivityCompleteCtx> {
 public:
  using RaceCompleteDialog::RaceCompleteDialog;
  void Show() override;

 protected:
  std::int32_t CountMedals() const;
  // Lets derived dialogs add to the animation of the medals.
  virtual void OnStarAnim(engine::Tween&) {}

 private:
  void SetStarView();

  engine::Ref<engine::SceneObject> newBestObj;
  engine::Ref<race::CompleteStarView> starView;

  BOOST_DESCRIBE_CLASS(ActivityCompleteDialog, (RaceCompleteDialog<ActivityCompleteCtx>), (), (),
                       (newBestObj, starView))
};

}  // namespace racer::modes
