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

// What a template under Spine/ shows of an item, such as the athlete in a look. It stays as long as
// the item is the same.
class SpineDisplay {
 public:
  void Show(std::int32_t itemId, engine::SceneObject& content);

 private:
  std::int32_t spineKey = -1;
  engine::Ref<engine::SceneObject> DisplayOneObj;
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
  engine::Ref<engine::Text> refreshTime, titleText;
  engine::Ref<engine::SceneObject> bg;       // gets the season's picture; may be missing
  engine::Ref<engine::SceneObject> picture;  // in it now
  std::string pictureName;
  std::optional<ui::InstantiatePool<RewardDisplayItem>> subRewardPool;
  TimeLeft timeLeft;

  BOOST_DESCRIBE_CLASS(BattlePassShopItemBase, (ShopGoodsItemBase), (), (),
                       (subRewardItem, subRewardContent, refreshTime, titleText, bg))
};

// The same for seasons with a great prize, which shows itself.
class BattlePassShopSpineItem : public BattlePassShopItemBase {
 public:
  using ShopGoodsItemBase::Init;
  void Init(const Goods& goods) override;

 private:
  engine::Ref<engine::SceneObject> spineAnimContent;
  SpineDisplay display;
  BOOST_DESCRIBE_CLASS(BattlePassShopSpineItem, (BattlePassShopItemBase), (), (),
                       (spineAnimContent))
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
  SpineDisplay display;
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
