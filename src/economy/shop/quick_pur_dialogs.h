#pragma once

#include "core/dialog/dialog.h"
#include "core/events/launch_events.h"
#include "economy/shop/shop_manager.h"
#include "economy/shop/shop_screens.h"

namespace racer::engine {
class Image;
class LayoutElement;
class Text;
}  // namespace racer::engine

namespace racer::economy {

class ShopGoodsItemBase;

// Offers goods that contain the item the player is short of. Closes after a purchase.
template <class Context>
class QuickPurDialog : public core::Dialog<Context> {
 public:
  void Show() override;
  void OnCreated() override;

 protected:
  // Returns null if the goods' style has no card.
  ShopGoodsItemBase* AddCard(const Goods& goods, engine::SceneObject& parent, std::int32_t index);

  engine::Ref<engine::SceneObject> itemRoot;

 private:
  void OnIapSuccess(const EventIapSuccess&) { this->Close(); }
  void OnShopSuccess(const EventShopSuccess&) { this->Close(); }
  void OnStateReceived(const core::EventStateReceived&);

  engine::Ref<engine::Text> titleText, subTitleText;
  core::RewardData balance;  // how much of the missing item the player had at first

  BOOST_DESCRIBE_CLASS(QuickPurDialog, (core::Dialog<Context>), (), (itemRoot),
                       (titleText, subTitleText))
};

class QuickPurSingleDialog : public QuickPurDialog<QuickPurSingleCtx> {
 public:
  void Show() override;
  void OnCollectionClick();

 private:
  engine::Ref<engine::Image> rewardIcon;
  BOOST_DESCRIBE_CLASS(QuickPurSingleDialog, (QuickPurDialog<QuickPurSingleCtx>),
                       (OnCollectionClick), (), (rewardIcon))
};

class QuickPurCollectionDialog : public QuickPurDialog<QuickPurCollectionCtx> {
 public:
  void Show() override;

 private:
  engine::Ref<engine::SceneObject> itemLayoutElement;  // template of a card's slot
  engine::Ref<engine::LayoutElement> shelf;            // the visible part of the cards
  BOOST_DESCRIBE_CLASS(QuickPurCollectionDialog, (QuickPurDialog<QuickPurCollectionCtx>), (), (),
                       (itemLayoutElement, shelf))
};

}  // namespace racer::economy
