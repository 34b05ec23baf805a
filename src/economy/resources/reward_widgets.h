#pragma once

#include <string>

#include "economy/resources/reward_display_item.h"

namespace racer::engine {
class Shape;
}

// What cells may have beside them. `rewards/cell` has its ground, stars and marks.
namespace racer::economy {

// A larger or smaller picture than the cell's own.
class DynamicDisplayWidget : public engine::Component, public IRewardDisplayWidget {
 public:
  void BuildUp(RewardDisplayItem& displayItem, const core::RewardData& reward) override;

 private:
  ui::IconDisplayMode iconDisplayMode = ui::IconDisplayMode::normal;
  BOOST_DESCRIBE_CLASS(DynamicDisplayWidget, (Component), (), (), (iconDisplayMode))
};

// Moves the picture up.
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

// Another picture of the same item where there is one, such as a pile of it: the icon's name with
// this behind it.
class DynamicPileWidget : public engine::Component, public IRewardDisplayWidget {
 public:
  void BuildUp(RewardDisplayItem& displayItem, const core::RewardData& reward) override;

 private:
  std::string suffix;
  BOOST_DESCRIBE_CLASS(DynamicPileWidget, (Component), (), (), (suffix))
};

// The picture in its own size, or as large as its frame allows.
class NativeSizeWidget : public engine::Component, public IRewardDisplayWidget {
 public:
  void BuildUp(RewardDisplayItem& displayItem, const core::RewardData& reward) override;

 private:
  BOOST_DESCRIBE_CLASS(NativeSizeWidget, (Component), (), (), ())
};

// A ground in the colours of the item's rarity.
class RewardBgWidget : public engine::Component, public IRewardDisplayWidget {
 public:
  void SetBg(const core::RewardData& reward);
  void SetFace(std::string_view face);
  void BuildUp(RewardDisplayItem&, const core::RewardData& reward) override { SetBg(reward); }

 private:
  engine::Ref<engine::Shape> bg;
  std::string style = "cell";  // of the style guide
  BOOST_DESCRIBE_CLASS(RewardBgWidget, (Component), (), (), (bg, style))
};

// A row that shows so many of its stars; it gets more of them when they are too few.
class ResStars : public engine::Component {
 public:
  void CreateStar(int count);
  // Those with which a new athlete of the species begins; none for other items.
  void CreateInitStar(std::int32_t itemId);

 private:
  BOOST_DESCRIBE_CLASS(ResStars, (Component), (), (), ())
};

// The stars with which a new athlete of the species begins.
class RewardStarWidget : public engine::Component, public IRewardDisplayWidget {
 public:
  void SetStar(const core::RewardData& reward);
  void BuildUp(RewardDisplayItem&, const core::RewardData& reward) override { SetStar(reward); }

 private:
  engine::Ref<ResStars> starContent;
  BOOST_DESCRIBE_CLASS(RewardStarWidget, (Component), (), (), (starContent))
};

// The name of a trait in the colours of its rarity; hidden for what is no trait.
class ResCardTraitRarity : public engine::Component {
 public:
  void Setup(std::int32_t traitId);

 private:
  engine::Ref<engine::SceneObject> traitObj;
  engine::Ref<engine::Shape> trait;
  engine::Ref<engine::Text> traitText;
  BOOST_DESCRIBE_CLASS(ResCardTraitRarity, (Component), (), (), (traitObj, trait, traitText))
};

// A frame that says "take me".
class RewardCanClaimWidget : public engine::Component, public IRewardDisplayWidget {
 public:
  void SetClaimState(bool canClaim) { canClaimMark->SetActive(canClaim); }
  void BuildUp(RewardDisplayItem&, const core::RewardData&) override { SetClaimState(false); }

 private:
  engine::Ref<engine::SceneObject> canClaimMark;
  BOOST_DESCRIBE_CLASS(RewardCanClaimWidget, (Component), (), (), (canClaimMark))
};

// A tick on what the player has taken.
class RewardClaimWidget : public engine::Component, public IRewardDisplayWidget {
 public:
  void SetClaimState(bool claimed) { claimedMark->SetActive(claimed); }
  void BuildUp(RewardDisplayItem&, const core::RewardData&) override { SetClaimState(false); }

 private:
  engine::Ref<engine::SceneObject> claimedMark;
  BOOST_DESCRIBE_CLASS(RewardClaimWidget, (Component), (), (), (claimedMark))
};

}  // namespace racer::economy
