#pragma once

#include "economy/shop/shop_goods_bundle.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::economy {

// Holds the card that this season's pass has chosen for itself.
class BattlePassShopItem : public ShopGoodsItemBase {
 public:
  using ShopGoodsItemBase::Init;
  void Init(const Goods& goods) override;
  void Refresh() override {}

 private:
  engine::Ref<engine::SceneObject> content;
  engine::Ref<ShopGoodsItemBase> card;
  BOOST_DESCRIBE_CLASS(BattlePassShopItem, (ShopGoodsItemBase), (), (), (content))
};

// The season pass: what it brings first, and how long the season lasts. Leads to its offer, or to
// the pass for those who have it.
class BattlePassShopItemBase : public ShopGoodsItemBase {
 public:
  using ShopGoodsItemBase::Init;
  void Init(const Goods& goods) override;
  void OnButtonClick() override;

 private:
  void ShowSeason();

  engine::Ref<RewardDisplayItem> subRewardItem;
  engine::Ref<engine::SceneObject> subRewardContent;
  engine::Ref<engine::Text> refreshTime;
  engine::Ref<engine::SceneObject> bg;       // gets the season's picture
  engine::Ref<engine::SceneObject> picture;  // in it now
  std::string pictureName;
  std::optional<ui::InstantiatePool<RewardDisplayItem>> subRewardPool;
  TimeLeft timeLeft;

  BOOST_DESCRIBE_CLASS(BattlePassShopItemBase, (ShopGoodsItemBase), (), (),
                       (subRewardItem, subRewardContent, refreshTime, bg))
};

// A new look for an athlete, shown by the athlete.
class SkinPackSpineItem : public ShopGoodsBundleGift {
 public:
  using ShopGoodsItemBase::Init;
  void Init(const Goods& goods) override;
  void OnButtonClick() override;

 private:
  engine::Ref<engine::SceneObject> spineAnimContent;
  engine::Ref<engine::Text> refreshTime, titleText;
  engine::Ref<engine::Image> bg;  // its own picture, where there is one
  engine::Ref<engine::SceneObject> DisplayOneObj;
  std::int32_t spineKey = 0;  // which look it shows
  TimeLeft timeLeft;

  BOOST_DESCRIBE_CLASS(SkinPackSpineItem, (ShopGoodsBundleGift), (), (),
                       (spineAnimContent, refreshTime, titleText, bg))
};

// The way from the shop to the machine that draws clothes.
class SkinShopItem : public ShopGoodsItemBase {
 public:
  void OnButtonClick() override;

 private:
  BOOST_DESCRIBE_CLASS(SkinShopItem, (ShopGoodsItemBase), (), (), ())
};

}  // namespace racer::economy
