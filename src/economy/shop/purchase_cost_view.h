#pragma once

#include "economy/resources/goods_price.h"
#include "engine/scene/scene_object.h"

namespace racer::engine {
class Image;
class Text;
}  // namespace racer::engine

namespace racer::economy {

// The price on a goods card: an item with its amount, or the app store's price.
class PurchaseCostView : public engine::Component {
 public:
  void Setup(const GoodsPrice& price);
  // Shows a placeholder until the store has sent the price.
  static void SetSkuPrice(engine::Text& label, const std::string& sku);

 private:
  engine::Ref<engine::Image> costImage;
  engine::Ref<engine::Text> costCount;

  BOOST_DESCRIBE_CLASS(PurchaseCostView, (Component), (), (), (costImage, costCount))
};

}  // namespace racer::economy
