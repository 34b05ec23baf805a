#pragma once

#include <optional>

#include "economy/shop/shop_goods_item.h"
#include "economy/shop/shop_view_models.h"

namespace racer::engine {
class RectTransform;
}

namespace racer::economy {

// An optional part of a shop window.
class IShopWindowWidget {
 public:
  virtual ~IShopWindowWidget() = default;
  virtual void Init(const WindowViewModel& window) = 0;
};

// A shop window: a group of goods cards. Its template is named ShopWindows/ShopWindowItem_ plus the
// window's style, and chooses the subclass.
class ShopWindowItemBase : public engine::Component {
 public:
  const std::string& GetStyleId() const { return StyleId; }
  engine::RectTransform& GetWindowPanel() const { return *windowPanel; }
  // Returns the text key of the name of the pack that the window offers. Empty if the goods have
  // their own names.
  std::string GetPackName() const { return packName ? packName->GetTerm() : std::string(); }
  // Whether it had cards and all of them have been removed.
  bool IsEmptied() const { return goodsItemList && goodsItemList->empty(); }

  virtual void Init(const WindowViewModel& window, const PurchaseAction& onPurchase);
  virtual std::vector<Goods> GetGoodsViewModels(const WindowViewModel& window) const;
  // Called when the goods have changed.
  virtual void Refresh(const Goods& goods);

 protected:
  using Cards = std::vector<engine::Ref<ShopGoodsItemBase>>;

  // Returns the template for a card, or null if there is none.
  virtual const ShopGoodsItemBase* FindCard(const std::string& styleId) const;
  void InitWidget(const WindowViewModel& window);

  std::string StyleId;
  std::optional<Cards> goodsItemList;  // nullopt in windows with a single image

 private:
  engine::Ref<engine::RectTransform> windowPanel;
  engine::Ref<engine::LocalisedText> packName;  // of a window with a single pack

  BOOST_DESCRIBE_CLASS(ShopWindowItemBase, (Component), (), (), (windowPanel, packName))
};

// Only shows goods with a purchase limit that has not been reached.
class ShopWindowItemBundleVacate : public ShopWindowItemBase {
 public:
  std::vector<Goods> GetGoodsViewModels(const WindowViewModel& window) const override;
  void Refresh(const Goods& goods) override;

 private:
  BOOST_DESCRIBE_CLASS(ShopWindowItemBundleVacate, (ShopWindowItemBase), (), (), ())
};

// Goods as tiles at the side of the home. Their templates are named ShopHomeGoods/GoodsItem_home_
// plus the goods' style.
class ShopWindowItemHome : public ShopWindowItemBase {
 protected:
  const ShopGoodsItemBase* FindCard(const std::string& styleId) const override;

 private:
  BOOST_DESCRIBE_CLASS(ShopWindowItemHome, (ShopWindowItemBase), (), (), ())
};

// Fills up the last row of a grid.
class ShopWindowWidgetAutoFill : public engine::Component, public IShopWindowWidget {
 public:
  void Init(const WindowViewModel& window) override;

 private:
  engine::Ref<engine::SceneObject> autoFillGrid;     // with a GridLayout
  engine::Ref<engine::SceneObject> autoFillItem;     // template of an empty slot
  engine::Ref<engine::SceneObject> autoFillContent;  // may be the grid itself
  std::vector<engine::Ref<engine::SceneObject>> fillers;

  BOOST_DESCRIBE_CLASS(ShopWindowWidgetAutoFill, (Component), (), (),
                       (autoFillGrid, autoFillItem, autoFillContent))
};

}  // namespace racer::economy
