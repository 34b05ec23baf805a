#pragma once

#include <vector>

#include "core/dialog/dialog.h"
#include "economy/gifts/gifts_screens.h"

namespace racer::engine {
class Text;
}
namespace racer::net {
struct OfflineResLvCfg;
}
namespace racer::ui {
class AnimatedButton;
}

namespace racer::economy {

class OfflineRes;
class RewardDisplayPanel;
struct EventOfflineResUpdate;

// Shows what the boxes of the next level will hold, and at how many trophies that level starts.
class OfflineResPanelTip : public engine::Component {
 public:
  void Setup(const net::OfflineResLvCfg* next);  // null at the highest level
  void OnClickTip();

 private:
  engine::Ref<engine::Text> titleText;
  engine::Ref<RewardDisplayPanel> nextDetails;
  engine::Ref<engine::SceneObject> bubblePoint;

  BOOST_DESCRIBE_CLASS(OfflineResPanelTip, (Component), (OnClickTip), (),
                       (titleText, nextDetails, bubblePoint))
};

// The gift box dialog: what a box holds, how many are ready, and when the next one will be.
class OfflineResDialog : public core::Dialog<> {
 public:
  void Show() override;
  void OnClaimClick();

  void OnDestroyed() override { StopCountDown(); }

 private:
  void OnUpdated(const EventOfflineResUpdate&) { SetView(); }
  void SetView();
  void SetClaimBtn(const OfflineRes& gifts);
  void StopCountDown();
  void CountDown(std::int32_t leftTime);

  engine::Ref<RewardDisplayPanel> resDetails;
  engine::Ref<OfflineResPanelTip> resPanelTip;
  engine::Ref<engine::Text> bottomTipText;
  engine::Ref<engine::SceneObject> boxes, packing;          // packing is shown if no box is ready
  std::vector<engine::Ref<engine::SceneObject>> moreBoxes;  // from the second box on
  engine::Ref<ui::AnimatedButton> claimBtn;
  // The labels of claimBtn: one if a box is ready, the other if not.
  engine::Ref<engine::SceneObject> claimBtnContent, refreshObj;
  engine::Ref<engine::Text> refreshTime;
  engine::Ref<engine::SceneObject> boxRedDot;
  engine::Ref<engine::Text> boxRedDotCnt;

  BOOST_DESCRIBE_CLASS(OfflineResDialog, (Dialog<>), (OnClaimClick), (),
                       (resDetails, resPanelTip, bottomTipText, boxes, packing, moreBoxes, claimBtn,
                        claimBtnContent, refreshObj, refreshTime, boxRedDot, boxRedDotCnt))
};

}  // namespace racer::economy
