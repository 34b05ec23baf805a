#pragma once

#include <optional>

#include "economy/shop/shop_goods_item.h"
#include "economy/shop/shop_view_models.h"

namespace racer::engine {
class RectTransform;
}

namespace racer::economy {

// Stands beside a window and adds something to it.
class IShopWindowWidget {
 public:
  virtual ~IShopWindowWidget() = default;
  virtual void Init(const WindowViewModel& window) = 0;
};

// A group of goods cards. Its template is ShopWindows/ShopWindowItem_ and the window's style, and
// has the class of its kind.
class ShopWindowItemBase : public engine::Component {
 public:
  const std::string& GetStyleId() const { return StyleId; }
  engine::RectTransform& GetWindowPanel() const { return *windowPanel; }
  // It had cards, and none is left.
  bool IsEmptied() const { return goodsItemList && goodsItemList->empty(); }

  virtual void Init(const WindowViewModel& window, const PurchaseAction& onPurchase);
  virtual std::vector<Goods> GetGoodsViewModels(const WindowViewModel& window) const;
  // That goods has changed.
  virtual void Refresh(const Goods& goods);

 protected:
  using Cards = std::vector<engine::Ref<ShopGoodsItemBase>>;

  // The template of a card; null when there is none.
  virtual const ShopGoodsItemBase* FindCard(const std::string& styleId) const;
  void InitWidget(const WindowViewModel& window);

  std::string StyleId;
  std::optional<Cards> goodsItemList;  // none in windows that show one picture

 private:
  engine::Ref<engine::RectTransform> windowPanel;

  BOOST_DESCRIBE_CLASS(ShopWindowItemBase, (Component), (), (), (windowPanel))
};

// What is sold out leaves.
class ShopWindowItemBundleVacate : public ShopWindowItemBase {
 public:
  std::vector<Goods> GetGoodsViewModels(const WindowViewModel& window) const override;
  void Refresh(const Goods& goods) override;

 private:
  BOOST_DESCRIBE_CLASS(ShopWindowItemBundleVacate, (ShopWindowItemBase), (), (), ())
};

// Goods as tiles at the side of the home: ShopHomeGoods/GoodsItem_home_ and the goods' style.
class ShopWindowItemHome : public ShopWindowItemBase {
 protected:
  const ShopGoodsItemBase* FindCard(const std::string& styleId) const override;

 private:
  BOOST_DESCRIBE_CLASS(ShopWindowItemHome, (ShopWindowItemBase), (), (), ())
};

// Completes the last row of a grid.
class ShopWindowWidgetAutoFill : public engine::Component, public IShopWindowWidget {
 public:
  void Init(const WindowViewModel& window) override;

 private:
  engine::Ref<engine::SceneObject> autoFillGrid;     // with a GridLayout
  engine::Ref<engine::SceneObject> autoFillItem;     // the template of an empty place
  engine::Ref<engine::SceneObject> autoFillContent;  // may be the grid itself
  std::vector<engine::Ref<engine::SceneObject>> fillers;

  BOOST_DESCRIBE_CLASS(ShopWindowWidgetAutoFill, (Component), (), (),
                       (autoFillGrid, autoFillItem, autoFillContent))
};

}  // namespace racer::economy
