#pragma once

#include "economy/shop/countdown_label.h"
#include "economy/shop/shop_window_item.h"
#include "ui/images/template_image.h"

namespace racer::economy {

// An offer at the side of the home: an image with the time left. A click opens the offer.
class ShopWindowItemHomeValentines : public ShopWindowItemBase {
 public:
  void Init(const WindowViewModel& window, const PurchaseAction& onPurchase) override;
  void Refresh(const Goods&) override { ShowWhileOnSale(); }
  void OnButtonClick();

 protected:
  virtual void Open();
  // Returns empty goods if the server no longer sells any.
  Goods GetFirstGoods() const;
  // Shows the template of the offer. If it does not exist, the plain image stays.
  void ShowDisplay(const std::string& key);
  void ShowDisplay(std::int32_t itemId) { ShowDisplay(std::to_string(itemId)); }
  void ShowDiscount();

  WindowViewModel windowViewModel;
  std::vector<Goods> goodsViewModels;
  engine::Ref<engine::Text> refreshTime;  // may be missing

 private:
  void ShowWhileOnSale();

  engine::Ref<engine::SceneObject> spineContent, plainPicture, discount;  // may be missing
  engine::Ref<engine::Text> discountText;
  ui::TemplateImage display;
  CountdownLabel timeLeft;

  BOOST_DESCRIBE_CLASS(ShopWindowItemHomeValentines, (ShopWindowItemBase), (OnButtonClick), (),
                       (refreshTime, spineContent, plainPicture, discount, discountText))
};

class ShopWindowItemHomeSpring : public ShopWindowItemHomeValentines {
 private:
  void Open() override;

  BOOST_DESCRIBE_CLASS(ShopWindowItemHomeSpring, (ShopWindowItemHomeValentines), (), (), ())
};

class ShopWindowItemHomeDiscountGift : public ShopWindowItemHomeValentines {
 private:
  void Open() override;

  BOOST_DESCRIBE_CLASS(ShopWindowItemHomeDiscountGift, (ShopWindowItemHomeValentines), (), (), ())
};

// Shows the athlete and its name.
class ShopWindowHomeNewBeastAnimal : public ShopWindowItemHomeValentines {
 public:
  void Init(const WindowViewModel& window, const PurchaseAction& onPurchase) override;

 private:
  void Open() override;

  engine::Ref<engine::LocalisedText> label;

  BOOST_DESCRIBE_CLASS(ShopWindowHomeNewBeastAnimal, (ShopWindowItemHomeValentines), (), (),
                       (label))
};

// Shows the skin on its athlete, and the time in a matching color.
class ShopWindowHomeSkinPack : public ShopWindowItemHomeValentines {
 public:
  void Init(const WindowViewModel& window, const PurchaseAction& onPurchase) override;

 private:
  void Open() override;

  engine::OrderedMap<std::int32_t, engine::Color> colorData;  // by item id
  engine::Color defaultColor{1, 1, 1, 1};

  BOOST_DESCRIBE_CLASS(ShopWindowHomeSkinPack, (ShopWindowItemHomeValentines), (), (),
                       (colorData, defaultColor))
};

class ShopWindowHomeDoubleAnimal : public ShopWindowItemHomeValentines {
 public:
  void Init(const WindowViewModel& window, const PurchaseAction& onPurchase) override;

 private:
  void Open() override;

  BOOST_DESCRIBE_CLASS(ShopWindowHomeDoubleAnimal, (ShopWindowItemHomeValentines), (), (), ())
};

}  // namespace racer::economy
