#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"
#include "ui/items/res_display_handler.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::engine {
class Image;
class Text;
}  // namespace racer::engine

namespace racer::economy {

struct EventBalanceChanged;
struct GoodsPrice;

// Writes a price in the label's usual color, or in the warning color if the player cannot afford
// it.
void ShowCost(engine::Text& label, const std::string& cost, bool isEnough,
              const engine::Color& warning);

// One item of a price. Red while the player has too little of it.
class ResourceCostItem : public engine::Component {
 public:
  void Setup(const core::RewardData& cost);
  void UpdateView();

 private:
  engine::Ref<engine::Image> rewardIcon;
  engine::Ref<engine::Text> rewardCount;
  engine::Color warningColor;
  ui::CountDisplayMode countDisplayMode = ui::CountDisplayMode::None;
  core::RewardData data;

  BOOST_DESCRIBE_CLASS(ResourceCostItem, (Component), (), (),
                       (rewardIcon, rewardCount, warningColor, countDisplayMode))
};

// A price, shown as a row of items or as formatted by the app store. Follows the player's balances.
class ResourceCostTips : public engine::Component {
 public:
  // Writes the app store's price of a product into a label: a placeholder first, then the price
  // when the store has answered. Set by the shop.
  static inline void (*SetSkuPrice)(engine::Text& label, const std::string& sku) = nullptr;

  void Setup(const std::vector<core::RewardData>& costs);
  void Setup(const GoodsPrice& price);

  void OnCreated() override;

 private:
  void OnBalance(const EventBalanceChanged&);

  engine::Ref<engine::SceneObject> itemPre;  // a ResourceCostItem
  engine::Ref<engine::SceneObject> itemParent;
  engine::Ref<engine::Text> skuPriceText;  // the app store's price, or "free"
  std::optional<ui::InstantiatePool<ResourceCostItem>> itemPool;

  BOOST_DESCRIBE_CLASS(ResourceCostTips, (Component), (), (), (itemPre, itemParent, skuPriceText))
};

// The price on a button.
class ResourceCostTipOne : public engine::Component {
 public:
  // Whether the player can afford it. Always true except for currencies.
  bool Setup(const core::RewardData& cost);

  void OnDestroyed() override { tipTween.Kill(); }

 private:
  int GetSlot() const;  // index into iconImages; negative if there is no icon
  void ShowIcon();
  std::string GetCountText() const;

  engine::Ref<engine::Text> rewardCount;
  engine::Color warningColor;
  // [0] currency, [1] fashion, [2] athlete, [3] unused, [4] race item.
  std::vector<engine::Ref<engine::SceneObject>> iconImages;
  bool showIcon = true;
  bool bobs = false;
  core::RewardData data;
  engine::Tween tipTween;

  BOOST_DESCRIBE_CLASS(ResourceCostTipOne, (Component), (), (),
                       (rewardCount, warningColor, iconImages, showIcon, bobs))
};

}  // namespace racer::economy
