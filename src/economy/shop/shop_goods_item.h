#pragma once

#include <functional>

#include "economy/shop/goods_manager.h"
#include "economy/shop/purchase_cost_view.h"
#include "engine/data/localised_text.h"
#include "engine/scene/scene_object.h"
#include "ui/items/res_display_handler.h"

namespace racer::engine {
class Image;
class Shape;
class Sprite;
class Text;
}  // namespace racer::engine

namespace racer::economy {

class ResStars;
class RewardDisplayItem;

using PurchaseAction = std::function<void(const Goods&)>;

// A goods card. Its template is named ShopGoods/GoodsItem_ plus the goods' style. Parts that the
// template lacks are not shown.
class ShopGoodsItemBase : public engine::Component {
 public:
  std::int32_t Index = 0;              // position of the goods in their window
  std::int64_t WindowRefreshTime = 0;  // when the window changes, in server seconds
  PurchaseAction onPurchaseClick;

  const Goods& GetViewModel() const { return ViewModel; }
  const std::string& GetStyleId() const { return ViewModel->StyleId; }
  const engine::Ref<engine::Image>& GetRewardImage() const { return rewardImage; }
  // Returns the icon that a card at this index of a window shows for the reward.
  engine::Sprite& GetIcon(const core::RewardData& reward, std::int32_t index) const;

  // Returns the name that the card gives the goods. Can be called on the card's template.
  virtual std::string GetTitle(const GoodsViewModel& goods) const;

  virtual void Init(const Goods& goods);
  void Init(const Goods& goods, PurchaseAction action, std::int32_t index);
  // Updates the price and everything that depends on the number of purchases left.
  virtual void Refresh();
  virtual void OnButtonClick();
  // Called when the goods have changed. Plays an animation if some were bought.
  void Follow(const Goods& goods);

  void OnCreated() override;

 protected:
  bool IsSaleOff() const { return ViewModel->IsSoldOut() && purchasedView; }

  Goods ViewModel;

 private:
  void SetRewardIcon(const core::RewardData& reward);
  void SetupDiscount();
  void SetupExtraReward();
  void SetupRedDot();
  void OnHintChange(const EventGoodsHitChange& hint);

  engine::Ref<engine::Image> rewardImage;
  engine::Ref<engine::Text> rewardName, rewardCount;
  engine::Ref<engine::LocalisedText> packName;  // if the goods are not named after their main item
  engine::Ref<engine::Shape> well;              // in the colors of the main item's rarity
  ui::CountDisplayMode countDisplayMode = ui::CountDisplayMode::None;
  engine::Ref<engine::SceneObject> redDot;
  bool advanceReward = false;  // each card shows a larger heap than the one before
  engine::Ref<engine::SceneObject> limitObj, discountObj, extraRewardObj;
  engine::Ref<engine::Text> limitText, discountText, extraRewardText;
  engine::Ref<PurchaseCostView> costView;
  engine::Ref<engine::SceneObject> purchasedView;
  engine::Ref<engine::LocalisedText> purchasedText;

  BOOST_DESCRIBE_CLASS(ShopGoodsItemBase, (Component), (OnButtonClick), (),
                       (rewardImage, rewardName, rewardCount, packName, well, countDisplayMode,
                        redDot, advanceReward, limitObj, discountObj, extraRewardObj, limitText,
                        discountText, extraRewardText, costView, purchasedView, purchasedText))
};

// One of two athletes that are sold side by side.
class ShopDoubleAnimalItem : public ShopGoodsItemBase {
 public:
  using ShopGoodsItemBase::Init;
  void Init(const Goods& goods) override;
  void OnButtonClick() override;

 private:
  engine::Ref<ResStars> stars;
  BOOST_DESCRIBE_CLASS(ShopDoubleAnimalItem, (ShopGoodsItemBase), (), (), (stars))
};

// A new athlete. A click opens a dialog with details.
class ShopGoodsNewBeatAnimal : public ShopGoodsItemBase {
 public:
  void OnButtonClick() override;

 private:
  BOOST_DESCRIBE_CLASS(ShopGoodsNewBeatAnimal, (ShopGoodsItemBase), (), (), ())
};

}  // namespace racer::economy
