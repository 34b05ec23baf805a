#pragma once

#include "core/dialog/dialog.h"
#include "economy/resources/reward_display_item.h"
#include "economy/resources/reward_figure.h"
#include "engine/text/text.h"

namespace racer::economy {
class ResourceCostTips;
}
namespace racer::ui {
class AnimatedButton;
}

namespace racer::progression {

// A top reward in the pass's offer. Skins are shown on their athlete. Template: pass/goods_item.
class BpGoodsItem : public engine::Component {
 public:
  // `face` is the face, from the style guide, behind the reward's name.
  void Setup(const core::RewardData& reward, const std::string& face);

 private:
  engine::Ref<economy::RewardFigure> display;
  engine::Ref<engine::Text> nameText;
  engine::Ref<engine::SceneObject> bg;

  BOOST_DESCRIBE_CLASS(BpGoodsItem, (Component), (), (), (display, nameText, bg))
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
  engine::Ref<ui::AnimatedButton> closeBtn;
  std::string battlePassTimeKey;

  BOOST_DESCRIBE_CLASS(BattlePassPayDialog, (Dialog<>), (OnConfirmClick), (),
                       (Line1, Line2, titleText, timeDown, popupBanner, mainParent, mainItemPre,
                        subRewards, resource, closeBtn))
};

}  // namespace racer::progression
