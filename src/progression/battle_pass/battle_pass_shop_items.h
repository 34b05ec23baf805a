#pragma once

#include "economy/shop/supply_items.h"
#include "progression/battle_pass/bp_style_asset.h"
#include "ui/images/drawn_picture.h"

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
  void ShowSeason(const BpStyleAsset& style);

  engine::Ref<economy::RewardDisplayItem> subRewardItem;
  engine::Ref<engine::SceneObject> subRewardContent;
  engine::Ref<engine::Text> refreshTime;
  engine::Ref<engine::SceneObject> bg, titleParent;  // get the season's pictures; bg may be missing
  ui::DrawnPicture picture, title;
  std::optional<ui::InstantiatePool<economy::RewardDisplayItem>> subRewardPool;
  economy::TimeLeft timeLeft;

  BOOST_DESCRIBE_CLASS(BattlePassShopItemBase, (ShopGoodsItemBase), (), (),
                       (subRewardItem, subRewardContent, refreshTime, bg, titleParent))
};

// The same for seasons with a great prize, which shows itself.
class BattlePassShopSpineItem : public BattlePassShopItemBase {
 public:
  using ShopGoodsItemBase::Init;
  void Init(const economy::Goods& goods) override;

 private:
  engine::Ref<engine::SceneObject> spineAnimContent, bannerBottom;
  ui::DrawnPicture display, front;
  BOOST_DESCRIBE_CLASS(BattlePassShopSpineItem, (BattlePassShopItemBase), (), (),
                       (spineAnimContent, bannerBottom))
};

}  // namespace racer::progression
