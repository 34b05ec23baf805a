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

struct EventBalance;
struct GoodsPrice;

// Writes what something costs, in the colour of what it stands on, or as a warning.
void ShowCost(engine::Text& label, const std::string& cost, bool isEnough,
              const engine::Color& warning);

// One item that something costs; red while the player has too little of it.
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

// A price as a row of items, or as the phone's store writes it. It follows the player's balances.
class ResourceCostTips : public engine::Component {
 public:
  // Writes the store's price of a product into a label: a usual one at first, the store's own when
  // it has answered. The shop sets it.
  static inline void (*SetSkuPrice)(engine::Text& label, const std::string& sku) = nullptr;

  void Setup(const std::vector<core::RewardData>& costs);
  void Setup(const GoodsPrice& price);

  void OnCreated() override;

 private:
  void OnBalance(const EventBalance&);

  engine::Ref<engine::SceneObject> itemPre;  // a ResourceCostItem
  engine::Ref<engine::SceneObject> itemParent;
  engine::Ref<engine::Text> skuPriceText;  // also says that something is free
  std::optional<ui::InstantiatePool<ResourceCostItem>> itemPool;

  BOOST_DESCRIBE_CLASS(ResourceCostTips, (Component), (), (), (itemPre, itemParent, skuPriceText))
};

// What a button costs, on the button.
class ResourceCostTipOne : public engine::Component {
 public:
  // Whether the player can pay.
  bool Setup(const core::RewardData& cost);

  void OnDestroyed() override { tipTween.Kill(); }

 private:
  int GetSlot() const;  // of its picture in iconImages; below 0 for what has none
  void ShowIcon();
  std::string GetCountText() const;

  engine::Ref<engine::Text> rewardCount;
  engine::Color warningColor;
  // For a balance, fashion, an athlete, nothing, and an item for races.
  std::vector<engine::Ref<engine::SceneObject>> iconImages;
  bool showIcon = true;
  bool bobs = false;
  core::RewardData data;
  engine::Tween tipTween;

  BOOST_DESCRIBE_CLASS(ResourceCostTipOne, (Component), (), (),
                       (rewardCount, warningColor, iconImages, showIcon, bobs))
};

}  // namespace racer::economy
