#pragma once

#include "economy/shop/shop_window_item.h"
#include "economy/shop/time_left.h"

namespace racer::economy {

// Stands beside a section of the shop and tells something about it.
class IShopTabWidget {
 public:
  virtual ~IShopTabWidget() = default;
  virtual void Init(const TabViewModel& tab, const std::vector<WindowViewModel>& windows) = 0;
};

// A section of the shop: windows one below the other. Its template is ShopTabs/ShopTabItem_ and the
// section's style.
class ShopTabView : public engine::Component {
 public:
  std::int32_t GetTabId() const { return TabID; }
  const std::string& GetStyleId() const { return StyleId; }

  void Init(const TabViewModel& tab, const PurchaseAction& onPurchase);
  // That goods has changed.
  void Refresh(const Goods& goods);
  // How far a window stands below the first one.
  float GetWindowOffset(std::int32_t windowId) const;

 private:
  engine::Ref<engine::RectTransform> tabRectTransform;
  std::vector<engine::Ref<ShopWindowItemBase>> shopWindows;
  std::int32_t TabID = 0;
  std::string StyleId;
  std::vector<std::int32_t> windowIds;  // of the shopWindows

  BOOST_DESCRIBE_CLASS(ShopTabView, (Component), (), (), (tabRectTransform))
};

class ShopTabWidgetTitle : public engine::Component, public IShopTabWidget {
 public:
  void Init(const TabViewModel& tab, const std::vector<WindowViewModel>& windows) override;

 private:
  engine::Ref<engine::Text> titleText;
  BOOST_DESCRIBE_CLASS(ShopTabWidgetTitle, (Component), (), (), (titleText))
};

// When the first window gets other goods.
class ShopTabWidgetCd : public engine::Component, public IShopTabWidget {
 public:
  void Init(const TabViewModel& tab, const std::vector<WindowViewModel>& windows) override;

 private:
  engine::Ref<engine::Text> refreshTime;
  TimeLeft timeLeft;
  BOOST_DESCRIBE_CLASS(ShopTabWidgetCd, (Component), (), (), (refreshTime))
};

}  // namespace racer::economy
