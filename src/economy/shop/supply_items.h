#pragma once

#include "economy/shop/shop_goods_bundle.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::economy {

// What a template under Spine/ shows of an item, such as the athlete in a look. It stays as long as
// the item is the same.
class SpineDisplay {
 public:
  void Show(std::int32_t itemId, engine::SceneObject& content);

 private:
  std::int32_t spineKey = -1;
  engine::Ref<engine::SceneObject> DisplayOneObj;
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

}  // namespace racer::economy
