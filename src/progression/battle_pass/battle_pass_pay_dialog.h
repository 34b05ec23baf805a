#pragma once

#include "core/dialog/dialog.h"
#include "economy/resources/reward_display_item.h"
#include "economy/resources/reward_figure.h"
#include "engine/text/text.h"

namespace racer::economy {
class ResourceCostTips;
}

namespace racer::progression {

// A great reward of the season in the offer: the look as its athlete wears it. The template is
// "pass/goods_item".
class BpGoodsItem : public engine::Component {
 public:
  void Setup(const core::RewardData& reward);

 private:
  engine::Ref<economy::RewardFigure> display;
  engine::Ref<engine::Text> nameText;

  BOOST_DESCRIBE_CLASS(BpGoodsItem, (Component), (), (), (display, nameText))
};

class BattlePassPayDialog : public core::Dialog<> {
 public:
  void Show() override;
  void OnConfirmClick();

  void OnDestroyed() override;

 private:
  void ShowRewards();
  void ShowTimeLeft(std::int32_t seconds);

  engine::Ref<engine::Text> Line1, Line2, titleText, timeDown;
  engine::Ref<engine::SceneObject> popupBanner, mainParent;
  engine::Ref<BpGoodsItem> mainItemPre;  // the template
  engine::Ref<economy::RewardDisplayPanel> subRewards;
  engine::Ref<economy::ResourceCostTips> resource;
  std::string battlePassTimeKey;

  BOOST_DESCRIBE_CLASS(BattlePassPayDialog, (Dialog<>), (OnConfirmClick), (),
                       (Line1, Line2, titleText, timeDown, popupBanner, mainParent, mainItemPre,
                        subRewards, resource))
};

}  // namespace racer::progression
