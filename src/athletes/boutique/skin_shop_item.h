#pragma once

#include "economy/shop/shop_goods_item.h"

namespace racer::athletes {

// The shop card that leads to the boutique.
class SkinShopItem : public economy::ShopGoodsItemBase {
 public:
  void OnButtonClick() override;

 private:
  BOOST_DESCRIBE_CLASS(SkinShopItem, (ShopGoodsItemBase), (), (), ())
};

}  // namespace racer::athletes
