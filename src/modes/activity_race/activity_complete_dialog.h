#pragma once

#include "modes/activity_race/activity_pipeline.h"
#include "modes/shared/race_complete_dialog.h"
#include "race/results/complete_star.h"

namespace racer::modes {

// The result of an activity's race: what it was worth, a new best, and the medals with those that
// it has won.
class ActivityCompleteDialog : public RaceCompleteDialog<ActivityCompleteCtx> {
 public:
  using RaceCompleteDialog::RaceCompleteDialog;
  void Show() override;

 protected:
  std::int32_t CountMedals() const;
  // The medals come in; more may come with them.
  virtual void OnStarAnim(engine::Tween&) {}

 private:
  void SetStarView();

  engine::Ref<engine::SceneObject> newBestObj;
  engine::Ref<race::CompleteStarView> starView;

  BOOST_DESCRIBE_CLASS(ActivityCompleteDialog, (RaceCompleteDialog<ActivityCompleteCtx>), (), (),
                       (newBestObj, starView))
};

}  // namespace racer::modes
