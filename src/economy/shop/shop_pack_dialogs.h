/*
 * Declares the special-offer dialogs and the components inside them. A dialog gets its data
 * through the context it is opened with: either a single goods item with an end time, or a shop
 * window that holds goods IDs. ShopPackDialog takes that context as its template parameter, so
 * both families share one base that closes an ended offer. Valentines, spring and double-athlete
 * dialogs keep their content in a panel component, which holds the offers, the countdown and the
 * reactions to a sale.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "economy/shop/countdown_label.h"
#include "economy/shop/shop_goods_bundle.h"
#include "economy/shop/shop_screens.h"

namespace racer::ui {
class AnimatedButton;
}

namespace racer::economy {

class Res2DRender;
class ResourceCostTips;

// Base class of the special offers. An open offer closes when its time is over.
template <class Context>
class ShopPackDialog : public core::Dialog<Context> {
 public:
  // The dialogs below override this again. C++ runs the most derived version, so an override has
  // to call its base for the shared steps to happen.
  void Show() override;

 protected:
  // Takes the goods and not the context, because the two contexts differ: one holds the goods
  // itself, the other a window with goods IDs.
  static void ReportOpening(const GoodsViewModel& goods);

 private:
  // Both contexts give the end in server seconds, but in different fields: WindowRefreshTime
  // beside the goods, or RefreshTs inside the window.
  void CloseIfOver();

  core::AutoRefresh refresh;

  // Boost.Describe exposes the listed members and no others. `refresh` is runtime state and is
  // left out, so code that walks the description does not find it.
  BOOST_DESCRIBE_CLASS(ShopPackDialog, (core::Dialog<Context>), (), (), ())
};

// A special offer with a single goods item from the app store.
class ShopStoreGoodsDialog : public ShopPackDialog<GoodsViewModelContext> {
 public:
  void Show() override;
  void OnConfirmClick();

 protected:
  // Null if the dialog was opened without goods.
  const Goods& GetGoods() const { return dialogContext.ViewModel; }

 private:
  engine::Ref<ResourceCostTips> resource;
  engine::Ref<engine::SceneObject> discountObj;
  engine::Ref<engine::Text> discountText;

  BOOST_DESCRIBE_CLASS(ShopStoreGoodsDialog, (ShopPackDialog<GoodsViewModelContext>),
                       (OnConfirmClick), (), (resource, discountObj, discountText))
};

// One part of a pack: an athlete with its stars, or an item.
class ShopStarResItem : public engine::Component {
 public:
  void SetUp(const core::RewardData& reward);
  void OnClick();

 private:
  engine::Ref<RewardDisplayItem> item, animal;
  BOOST_DESCRIBE_CLASS(ShopStarResItem, (Component), (OnClick), (), (item, animal))
};

// The home item opens this with the goods alone. WindowRefreshTime then stays 0, so the dialog is
// given no end time, and it has no countdown label.
class ShopNewBeastAnimalDialog : public ShopStoreGoodsDialog {
 public:
  void Show() override;

 private:
  engine::Ref<ShopStarResItem> rewardPreb;
  engine::Ref<engine::SceneObject> rewardParent;
  engine::Ref<Res2DRender> resRender;
  engine::Ref<engine::Text> titleText, subtitle;

  BOOST_DESCRIBE_CLASS(ShopNewBeastAnimalDialog, (ShopStoreGoodsDialog), (), (),
                       (rewardPreb, rewardParent, resRender, titleText, subtitle))
};

// Unlike the athlete's dialog, this one receives the window's RefreshTs as WindowRefreshTime,
// which gives its countdown an end.
class ShopSkinPackDialog : public ShopStoreGoodsDialog {
 public:
  void Show() override;

 private:
  engine::Ref<engine::Text> refreshTime, titleText, subtitle;
  engine::Ref<engine::Image> bg;  // the skin's own image, if there is one
  engine::Ref<Res2DRender> resRender;
  CountdownLabel timeLeft;

  BOOST_DESCRIBE_CLASS(ShopSkinPackDialog, (ShopStoreGoodsDialog), (), (),
                       (refreshTime, titleText, subtitle, bg, resRender))
};

class ShopDiscountGiftDialog : public ShopPackDialog<WindowViewModelsContext> {
 public:
  void Show() override;
  void OnClick();

 private:
  void SetUp(const Goods& goods, int giftIndex);

  engine::Ref<ShopGoodsBundleDiscountGift> goodView;
  engine::Ref<ResourceCostTips> costView;
  std::vector<std::string> bgs;  // from the style guide
  engine::Ref<engine::Shape> bg;

  BOOST_DESCRIBE_CLASS(ShopDiscountGiftDialog, (ShopPackDialog<WindowViewModelsContext>), (OnClick),
                       (), (goodView, costView, bgs, bg))
};

// One of an event's offers, which are bought separately.
class ShopValentinesItem : public engine::Component {
 public:
  void SetUp(const Goods& goods);
  void ClickBtn();

  void OnCreated() override;

 private:
  // The event carries one changed goods item, which may belong to another offer of the same panel.
  // Compare its GoodsId with that of `data`.
  void OnGoodsUpdate(const EventGoodsUpdate& update);
  void OnShopUpdate(const EventShopTabUpdate&);

  engine::Ref<RewardDisplayItem> item;
  engine::Ref<ResourceCostTips> costView;
  engine::Ref<engine::SceneObject> purchased;
  engine::Ref<engine::Text> btnText;
  engine::Ref<ui::AnimatedButton> btn;
  // A shared pointer, null until goods are assigned.
  Goods data;

  BOOST_DESCRIBE_CLASS(ShopValentinesItem, (Component), (ClickBtn), (),
                       (item, costView, purchased, btnText, btn))
};

// The offers of an event, with the time left.
class ShopValentinesPanel : public engine::Component {
 public:
  void SetUp(const std::vector<Goods>& goods, const WindowViewModel& window);

 private:
  engine::Ref<ShopValentinesItem> mainPerb;
  engine::Ref<engine::SceneObject> mainParent;
  engine::Ref<engine::Text> refreshTime;
  CountdownLabel timeLeft;

  BOOST_DESCRIBE_CLASS(ShopValentinesPanel, (Component), (), (),
                       (mainPerb, mainParent, refreshTime))
};

class ShopValentinesDialog : public ShopPackDialog<WindowViewModelsContext> {
 public:
  void Show() override;

 private:
  engine::Ref<ShopValentinesPanel> panel;
  BOOST_DESCRIBE_CLASS(ShopValentinesDialog, (ShopPackDialog<WindowViewModelsContext>), (), (),
                       (panel))
};

// Behaves like its base. The separate type lets core::OpenOnce<ShopSpringDialog> ask for a
// different dialog.
class ShopSpringDialog : public ShopValentinesDialog {
  BOOST_DESCRIBE_CLASS(ShopSpringDialog, (ShopValentinesDialog), (), (), ())
};

// Two athletes, sold together or separately.
class ShopDoubleAnimalPanel : public engine::Component {
 public:
  // `onBuy` runs when athletes that are sold together are sold out.
  void SetUp(std::vector<Goods> goods, const WindowViewModel& window, std::function<void()> onBuy);
  void OnConfirmBtnClick();

  void OnCreated() override;

 private:
  void OnGoodsUpdate(const EventGoodsUpdate& update);
  void OnShopUpdate(const EventShopTabUpdate&);
  void ShowOne(const GoodsViewModel& goods);

  engine::Ref<ShopDoubleAnimalItem> mainPrefab;
  engine::Ref<engine::SceneObject> mainParent;
  engine::Ref<engine::Text> refreshTime, subTitle;  // subTitle may be missing
  engine::Ref<Res2DRender> resRender;               // null if sold separately
  engine::Ref<ResourceCostTips> resource;           // null if sold separately
  std::vector<Goods> viewModels;
  std::vector<engine::Ref<ShopDoubleAnimalItem>> cacheObj;
  // Empty until it is assigned. Calling an empty std::function throws std::bad_function_call, so
  // test it first.
  std::function<void()> onBuyCallback;
  CountdownLabel timeLeft;

  BOOST_DESCRIBE_CLASS(ShopDoubleAnimalPanel, (Component), (OnConfirmBtnClick), (),
                       (mainPrefab, mainParent, refreshTime, subTitle, resRender, resource))
};

// Opened by name and not by type, because several packs can share this class while each has its
// own dialog, such as ShopDoubleAnimal102_1002Dialog.
class ShopDoubleAnimalDialog : public ShopPackDialog<WindowViewModelsContext> {
 public:
  void Show() override;

 private:
  engine::Ref<ShopDoubleAnimalPanel> panel;
  BOOST_DESCRIBE_CLASS(ShopDoubleAnimalDialog, (ShopPackDialog<WindowViewModelsContext>), (), (),
                       (panel))
};

}  // namespace racer::economy
