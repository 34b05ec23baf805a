#pragma once

#include <functional>
#include <optional>

#include "economy/resources/reward_display_item.h"
#include "economy/resources/reward_figure.h"
#include "economy/resources/reward_status.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/shape.h"
#include "progression/career_road/career_road_cfg.h"
#include "progression/stages/stage_display_item.h"
#include "ui/images/template_image.h"

namespace racer::progression {

// A row's mark on the track: its trophy count, and a badge if a stage starts there.
class CareerRoadCellExpAnchor : public engine::Component {
 public:
  void Setup(const CareerRoadCfg& row);
  void OnStageTip();

 private:
  engine::Ref<StageDisplayItem> stageDisplayItem;
  engine::Ref<engine::Text> trophyNum;
  std::int32_t stage = 0;

  BOOST_DESCRIBE_CLASS(CareerRoadCellExpAnchor, (Component), (OnStageTip), (),
                       (stageDisplayItem, trophyNum))
};

// A row of the career road. Its template sets its height and the position of its trophy count.
class CareerRoadCellView : public engine::Component {
 public:
  std::function<void()> onCellClick;

  virtual void Setup(const CareerRoadCfg& row, economy::RewardStatus status);
  virtual float CalRectHeight(const CareerRoadCfg&) const { return rectHeight; }
  // Measured from the lower edge.
  float GetExpAnchoredY() const { return expAnchoredY; }
  // Called when the player has claimed the row while it is visible.
  virtual void PlayClaimAnim() {}
  void OnCellClick() { onCellClick(); }

 protected:
  float rectHeight = 0, expAnchoredY = 0;
  engine::Ref<CareerRoadCellExpAnchor> stageView;

 private:
  BOOST_DESCRIBE_CLASS(CareerRoadCellView, (Component), (OnCellClick),
                       (rectHeight, expAnchoredY, stageView), ())
};

// The title, image and background of a row. The row names templates in career/ for the image and
// the background.
class CareerRoadCellBanner : public engine::Component {
 public:
  void Setup(const CareerRoadCfg& row);

 private:
  engine::Ref<engine::SceneObject> bannerImg, bannerBgImg;
  engine::Ref<engine::Text> titleText;
  ui::TemplateImage picture, ground;

  BOOST_DESCRIBE_CLASS(CareerRoadCellBanner, (Component), (), (),
                       (bannerImg, bannerBgImg, titleText))
};

// A row that announces a new place to race.
class CareerRoadCellViewBanner : public CareerRoadCellView {
 public:
  void Setup(const CareerRoadCfg& row, economy::RewardStatus status) override;

 private:
  engine::Ref<CareerRoadCellBanner> banner;
  BOOST_DESCRIBE_CLASS(CareerRoadCellViewBanner, (CareerRoadCellView), (), (), (banner))
};

class CareerRoadReward : public engine::Component {
 public:
  void Setup(const core::RewardData& reward, economy::RewardStatus status);
  void ClaimRewards() { engine::Tween::Fade(*claimedMask, 1, 0.3f); }

 private:
  engine::Ref<economy::RewardDisplayItem> rewardItem;
  engine::Ref<engine::CanvasGroup> claimedMask;

  BOOST_DESCRIBE_CLASS(CareerRoadReward, (Component), (), (), (rewardItem, claimedMask))
};

// A row with a reward, shown as a ticket whose stub tears off when it is claimed.
class CareerRoadCellViewRwd : public CareerRoadCellView {
 public:
  void Setup(const CareerRoadCfg& row, economy::RewardStatus status) override;
  void PlayClaimAnim() override;
  void OnDestroyed() override { ticketClaimAnim.Kill(); }

 private:
  void ResetTicket(bool isClaimed);

  engine::Ref<engine::SceneObject> fullTicket, ticketLeft, ticketRight, claimedMark;
  engine::Ref<engine::Shape> ticketRightImg;
  engine::Ref<engine::Text> ticketIdText;
  engine::Ref<engine::SceneObject> lockGroup, claimGroup, rewardContainer;
  engine::Ref<CareerRoadReward> careerRoadReward;  // the template
  std::optional<ui::InstantiatePool<CareerRoadReward>> rewardPool;
  std::optional<engine::Vector2> ticketRightOriginPos;
  engine::Tween ticketClaimAnim;

  BOOST_DESCRIBE_CLASS(CareerRoadCellViewRwd, (CareerRoadCellView), (), (),
                       (fullTicket, ticketLeft, ticketRight, claimedMark, ticketRightImg,
                        ticketIdText, lockGroup, claimGroup, rewardContainer, careerRoadReward))
};

// A row at which a stage starts. May add new animals to the capsule machine.
class CareerRoadCellViewStage : public CareerRoadCellView {
 public:
  void Setup(const CareerRoadCfg& row, economy::RewardStatus status) override;
  float CalRectHeight(const CareerRoadCfg& row) const override {
    return row.Rewards.empty() ? rectHeightWithoutRwd : rectHeight;
  }

 private:
  float rectHeightWithoutRwd = 0;
  engine::Ref<engine::Shape> card;
  engine::Ref<engine::Text> titleText, subTitleText;
  engine::Ref<CareerRoadCellBanner> banner;
  engine::Ref<engine::SceneObject> news, itemRoot;  // headline and cards for new animals
  engine::Ref<economy::RewardFigure> itemPre;       // the template of a card
  std::optional<ui::InstantiatePool<economy::RewardFigure>> itemPool;

  BOOST_DESCRIBE_CLASS(CareerRoadCellViewStage, (CareerRoadCellView), (), (),
                       (rectHeightWithoutRwd, card, titleText, subTitleText, banner, news, itemRoot,
                        itemPre))
};

}  // namespace racer::progression
