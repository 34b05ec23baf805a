#pragma once

#include <functional>

#include "core/items/reward_data.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"

namespace racer::engine {
class Icon;
class Shape;
class Text;
}  // namespace racer::engine

namespace racer::economy {

// A cell for a race reward. It pops up, and may then count up to a multiple.
class BoxRewardItem : public engine::Component {
 public:
  using ClickAction = std::function<void(BoxRewardItem&)>;

  const core::RewardData& GetRewardData() const { return RewardData; }
  void Setup(const core::RewardData& data, ClickAction click);
  // After the delay, shows the multiple, such as "x2", and counts up to the new number.
  void RewardMultiple(const core::RewardData& data, int multiple, float delay);

  void OnClick();
  void OnDestroyed() override { multipleAnim.Kill(); }

 private:
  void SetNumText(float value);

  engine::Ref<engine::Shape> frame;  // in the colors of the item's rarity
  engine::Ref<engine::Icon> icon;
  engine::Ref<engine::Text> rewardNumText, multipleText;
  core::RewardData RewardData;
  ClickAction clickAction;
  engine::Tween multipleAnim;

  BOOST_DESCRIBE_CLASS(BoxRewardItem, (Component), (OnClick), (),
                       (frame, icon, rewardNumText, multipleText))
};

}  // namespace racer::economy
