#pragma once

#include "economy/shop/shop_goods_bundle.h"
#include "ui/images/drawn_picture.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::economy {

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
  ui::DrawnPicture display;
  TimeLeft timeLeft;

  BOOST_DESCRIBE_CLASS(SkinPackSpineItem, (ShopGoodsBundleGift), (), (),
                       (spineAnimContent, refreshTime, titleText, bg))
};

}  // namespace racer::economy
