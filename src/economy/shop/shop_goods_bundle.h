#pragma once

#include "economy/shop/countdown_label.h"
#include "economy/shop/shop_goods_item.h"

namespace racer::economy {

// A pack: a main item and its extras.
class ShopGoodsBundleGift : public ShopGoodsItemBase {
 public:
  using ShopGoodsItemBase::Init;
  void Init(const Goods& goods) override;

 private:
  engine::Ref<RewardDisplayItem> mainItem;  // may be missing
  std::vector<engine::Ref<RewardDisplayItem>> subItems;
  engine::Ref<engine::Text> countText;
  engine::Ref<engine::SceneObject> label;  // shown instead of a discount

  BOOST_DESCRIBE_CLASS(ShopGoodsBundleGift, (ShopGoodsItemBase), (), (),
                       (mainItem, subItems, countText, label))
};

enum class DiscountGiftType { None = 0, Blue = 1, Orange = 2, Red = 3 };
BOOST_DESCRIBE_ENUM(DiscountGiftType, None, Blue, Orange, Red)

// A pack at a reduced price, for a limited time.
class ShopGoodsBundleDiscountGift : public ShopGoodsBundleGift {
 public:
  std::string countDownPrefix;  // views with the same prefix share a countdown

  using ShopGoodsItemBase::Init;
  void Init(const Goods& goods) override;
  // Shows the colors and the gem that have this index in `bgs`, `rewardBgs` and `gems`.
  void SetGiftType(int artIndex);

 private:
  engine::Ref<engine::Text> refreshTime;
  std::vector<std::string> bgs, rewardBgs;  // from the style guide
  engine::Ref<engine::Shape> bg;
  std::vector<engine::Ref<engine::Shape>> rewardBg;
  std::vector<engine::Ref<engine::Sprite>> gems;
  engine::Ref<engine::Image> gem;
  DiscountGiftType giftType = DiscountGiftType::None;  // None keeps the template's colors
  CountdownLabel timeLeft;

  BOOST_DESCRIBE_CLASS(ShopGoodsBundleDiscountGift, (ShopGoodsBundleGift), (countDownPrefix), (),
                       (refreshTime, bgs, rewardBgs, bg, rewardBg, gems, gem, giftType))
};

}  // namespace racer::economy
