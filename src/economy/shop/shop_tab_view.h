#pragma once

#include "economy/shop/countdown_label.h"
#include "economy/shop/shop_window_item.h"

namespace racer::economy {

// An optional part of a shop section, such as a title or a countdown.
class IShopTabWidget {
 public:
  virtual ~IShopTabWidget() = default;
  virtual void Init(const TabViewModel& tab, const std::vector<WindowViewModel>& windows) = 0;
};

// A shop section with its windows, one below the other. Its template is named ShopTabs/ShopTabItem_
// plus the section's style.
class ShopTabView : public engine::Component {
 public:
  std::int32_t GetTabId() const { return TabID; }
  const std::string& GetStyleId() const { return StyleId; }

  void Init(const TabViewModel& tab, const PurchaseAction& onPurchase);
  // Called when the goods have changed.
  void Refresh(const Goods& goods);
  // The distance of a window below the first one.
  float GetWindowOffset(std::int32_t windowId) const;

 private:
  engine::Ref<engine::RectTransform> tabRectTransform;
  std::vector<engine::Ref<ShopWindowItemBase>> shopWindows;
  std::int32_t TabID = 0;
  std::string StyleId;
  std::vector<std::int32_t> windowIds;  // same order as shopWindows

  BOOST_DESCRIBE_CLASS(ShopTabView, (Component), (), (), (tabRectTransform))
};

class ShopTabWidgetTitle : public engine::Component, public IShopTabWidget {
 public:
  void Init(const TabViewModel& tab, const std::vector<WindowViewModel>& windows) override;

 private:
  engine::Ref<engine::Text> titleText;
  BOOST_DESCRIBE_CLASS(ShopTabWidgetTitle, (Component), (), (), (titleText))
};

// Shows the time until the goods of the first window change.
class ShopTabWidgetCd : public engine::Component, public IShopTabWidget {
 public:
  void Init(const TabViewModel& tab, const std::vector<WindowViewModel>& windows) override;

 private:
  engine::Ref<engine::Text> refreshTime;
  CountdownLabel timeLeft;
  BOOST_DESCRIBE_CLASS(ShopTabWidgetCd, (Component), (), (), (refreshTime))
};

}  // namespace racer::economy
