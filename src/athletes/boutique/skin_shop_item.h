#pragma once

#include "economy/shop/shop_goods_item.h"

namespace racer::athletes {

// The way from the shop to the machine that draws clothes.
class SkinShopItem : public economy::ShopGoodsItemBase {
 public:
  void OnButtonClick() override;

 private:
  BOOST_DESCRIBE_CLASS(SkinShopItem, (ShopGoodsItemBase), (), (), ())
};

}  // namespace racer::athletes
