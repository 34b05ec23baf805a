#pragma once

#include "economy/shop/supply_items.h"

namespace racer::progression {

struct EventBattlePassUpdate;

// Holds the card that this season's pass has chosen for itself.
class BattlePassShopItem : public economy::ShopGoodsItemBase {
 public:
  using ShopGoodsItemBase::Init;
  void Init(const economy::Goods& goods) override;
  void Refresh() override {}
  void OnCreated() override;

 private:
  void OnPass(const EventBattlePassUpdate& update);

  std::int32_t season = 0;  // that the card shows
  engine::Ref<engine::SceneObject> content;
  engine::Ref<economy::ShopGoodsItemBase> card;
  BOOST_DESCRIBE_CLASS(BattlePassShopItem, (ShopGoodsItemBase), (), (), (content))
};

// The season pass: what it brings first, and how long the season lasts. Leads to its offer, or to
// the pass for those who have it.
class BattlePassShopItemBase : public economy::ShopGoodsItemBase {
 public:
  using ShopGoodsItemBase::Init;
  void Init(const economy::Goods& goods) override;
  void OnButtonClick() override;

 private:
  void ShowSeason();

  engine::Ref<economy::RewardDisplayItem> subRewardItem;
  engine::Ref<engine::SceneObject> subRewardContent;
  engine::Ref<engine::Text> refreshTime, titleText;
  engine::Ref<engine::SceneObject> bg;       // gets the season's picture; may be missing
  engine::Ref<engine::SceneObject> picture;  // in it now
  std::string pictureName;
  std::optional<ui::InstantiatePool<economy::RewardDisplayItem>> subRewardPool;
  economy::TimeLeft timeLeft;

  BOOST_DESCRIBE_CLASS(BattlePassShopItemBase, (ShopGoodsItemBase), (), (),
                       (subRewardItem, subRewardContent, refreshTime, titleText, bg))
};

// The same for seasons with a great prize, which shows itself.
class BattlePassShopSpineItem : public BattlePassShopItemBase {
 public:
  using ShopGoodsItemBase::Init;
  void Init(const economy::Goods& goods) override;

 private:
  engine::Ref<engine::SceneObject> spineAnimContent;
  economy::SpineDisplay display;
  BOOST_DESCRIBE_CLASS(BattlePassShopSpineItem, (BattlePassShopItemBase), (), (),
                       (spineAnimContent))
};

}  // namespace racer::progression
