#pragma once

#include <memory>

#include "core/dialog/dialog.h"
#include "economy/resources/res_acq_distribution.h"
#include "modes/pvp/pvp_pipeline.h"

namespace racer::engine {
class Text;
}
namespace racer::race {
class CompletePanel;
}

namespace racer::modes {

class PvpCompleteStarView;

// The number of league stars in a line of the star strip. A tap explains how the player earned
// them.
class PvpCompleteStarItemWidget : public engine::Component {
 public:
  void Setup(const economy::ResAcqDistribution& source);
  void OnClick();

 private:
  engine::Ref<engine::Text> starCountText;
  std::string description;

  BOOST_DESCRIBE_CLASS(PvpCompleteStarItemWidget, (Component), (OnClick), (), (starCountText))
};

struct PvpCompleteCtx : core::DialogContext {
  std::shared_ptr<const race::RoomDetail> RoomDetail;
  std::shared_ptr<const PvPFinishResult> FinishResult;
};

// The result of a trophy race over the podium: the rewards, and how the player earned league stars.
class PvpCompleteDialog : public core::Dialog<PvpCompleteCtx> {
 public:
  void Show() override;
  void ClickClose();
  bool HandleBackEvent() override;
  void OnDestroyed() override { starAnim.Kill(); }

 protected:
  void ShowAppearance() override {}

 private:
  void SetComplete();
  void SetStarView();
  void LoopAnim();

  engine::Ref<race::CompletePanel> completePanel;
  engine::Ref<modes::PvpCompleteStarView> starView;
  engine::Tween starAnim;

  BOOST_DESCRIBE_CLASS(PvpCompleteDialog, (Dialog<PvpCompleteCtx>), (ClickClose), (),
                       (completePanel, starView))
};

}  // namespace racer::modes
