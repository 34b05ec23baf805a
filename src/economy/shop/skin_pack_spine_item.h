#pragma once

#include "economy/shop/shop_goods_bundle.h"
#include "ui/images/template_image.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::economy {

// An athlete's skin, shown on the athlete.
class SkinPackSpineItem : public ShopGoodsBundleGift {
 public:
  std::string GetTitle(const GoodsViewModel& goods) const override;

  using ShopGoodsItemBase::Init;
  void Init(const Goods& goods) override;
  void OnButtonClick() override;

 private:
  engine::Ref<engine::SceneObject> spineAnimContent;
  engine::Ref<engine::Text> refreshTime, titleText;
  engine::Ref<engine::Image> bg;  // the skin's own image, if there is one
  ui::TemplateImage display;
  CountdownLabel timeLeft;

  BOOST_DESCRIBE_CLASS(SkinPackSpineItem, (ShopGoodsBundleGift), (), (),
                       (spineAnimContent, refreshTime, titleText, bg))
};

}  // namespace racer::economy
