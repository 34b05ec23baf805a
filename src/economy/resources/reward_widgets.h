#pragma once

#include <string>

#include "economy/resources/reward_display_item.h"

namespace racer::engine {
class Shape;
}

// Optional components of a reward cell. `rewards/cell` has the background, stars and marks.
namespace racer::economy {

// Replaces the icon with one of another display mode, such as a larger one.
class DynamicDisplayWidget : public engine::Component, public IRewardDisplayWidget {
 public:
  void BuildUp(RewardDisplayItem& displayItem, const core::RewardData& reward) override;

 private:
  ui::IconDisplayMode iconDisplayMode = ui::IconDisplayMode::normal;
  BOOST_DESCRIBE_CLASS(DynamicDisplayWidget, (Component), (), (), (iconDisplayMode))
};

// Moves the icon up.
class DynamicOffsetWidget : public engine::Component, public IRewardDisplayWidget {
 public:
  void BuildUp(RewardDisplayItem& displayItem, const core::RewardData& reward) override;

 private:
  float offset = 14;
  BOOST_DESCRIBE_CLASS(DynamicOffsetWidget, (Component), (), (), (offset))
};

class DynamicScaleWidget : public engine::Component, public IRewardDisplayWidget {
 public:
  void BuildUp(RewardDisplayItem& displayItem, const core::RewardData& reward) override;

 private:
  float scale = 0.65f;
  BOOST_DESCRIBE_CLASS(DynamicScaleWidget, (Component), (), (), (scale))
};

// Uses another icon of the same item if there is one, such as a pile: the icon's name plus
// `suffix`.
class DynamicPileWidget : public engine::Component, public IRewardDisplayWidget {
 public:
  void BuildUp(RewardDisplayItem& displayItem, const core::RewardData& reward) override;

 private:
  std::string suffix;
  BOOST_DESCRIBE_CLASS(DynamicPileWidget, (Component), (), (), (suffix))
};

// Shows the icon in its native size, or as large as its frame allows.
class NativeSizeWidget : public engine::Component, public IRewardDisplayWidget {
 public:
  void BuildUp(RewardDisplayItem& displayItem, const core::RewardData& reward) override;

 private:
  BOOST_DESCRIBE_CLASS(NativeSizeWidget, (Component), (), (), ())
};

// A background in the colors of the item's rarity.
class RewardBgWidget : public engine::Component, public IRewardDisplayWidget {
 public:
  void SetBg(const core::RewardData& reward);
  void SetFace(std::string_view face);
  void BuildUp(RewardDisplayItem&, const core::RewardData& reward) override { SetBg(reward); }

 private:
  engine::Ref<engine::Shape> bg;
  std::string style = "cell";  // from the style guide
  BOOST_DESCRIBE_CLASS(RewardBgWidget, (Component), (), (), (bg, style))
};

// A row of stars. Adds stars if it has too few.
class ResStars : public engine::Component {
 public:
  void CreateStar(int count);
  // Shows the stars that a new athlete of the species has; none for other items.
  void CreateInitStar(std::int32_t itemId);

 private:
  BOOST_DESCRIBE_CLASS(ResStars, (Component), (), (), ())
};

// Shows the stars that a new athlete of the species has.
class RewardStarWidget : public engine::Component, public IRewardDisplayWidget {
 public:
  void SetStar(const core::RewardData& reward);
  void BuildUp(RewardDisplayItem&, const core::RewardData& reward) override { SetStar(reward); }

 private:
  engine::Ref<ResStars> starContent;
  BOOST_DESCRIBE_CLASS(RewardStarWidget, (Component), (), (), (starContent))
};

// The name of a trait in the colors of its rarity. Hidden if the ID is not a trait.
class ResCardTraitRarity : public engine::Component {
 public:
  void Setup(std::int32_t traitId);

 private:
  engine::Ref<engine::SceneObject> traitObj;
  engine::Ref<engine::Shape> trait;
  engine::Ref<engine::Text> traitText;
  BOOST_DESCRIBE_CLASS(ResCardTraitRarity, (Component), (), (), (traitObj, trait, traitText))
};

// A frame that marks a claimable reward.
class RewardCanClaimWidget : public engine::Component, public IRewardDisplayWidget {
 public:
  void SetClaimState(bool canClaim) { canClaimMark->SetActive(canClaim); }
  void BuildUp(RewardDisplayItem&, const core::RewardData&) override { SetClaimState(false); }

 private:
  engine::Ref<engine::SceneObject> canClaimMark;
  BOOST_DESCRIBE_CLASS(RewardCanClaimWidget, (Component), (), (), (canClaimMark))
};

// A check mark on a claimed reward.
class RewardClaimWidget : public engine::Component, public IRewardDisplayWidget {
 public:
  void SetClaimState(bool claimed) { claimedMark->SetActive(claimed); }
  void BuildUp(RewardDisplayItem&, const core::RewardData&) override { SetClaimState(false); }

 private:
  engine::Ref<engine::SceneObject> claimedMark;
  BOOST_DESCRIBE_CLASS(RewardClaimWidget, (Component), (), (), (claimedMark))
};

}  // namespace racer::economy
