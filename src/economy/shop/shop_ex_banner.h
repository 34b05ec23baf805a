#pragma once

#include <functional>

#include "core/events/auto_refresh.h"
#include "economy/shop/shop_manager.h"
#include "economy/shop/shop_window_item.h"

namespace racer::engine {
class ListView;
class ScrollView;
}  // namespace racer::engine

namespace racer::economy {

// Shows a shop window, using the template for its style.
class ShopWindowContainerOSA : public engine::Component {
 public:
  void Setup(const WindowViewModel& window);

 private:
  engine::Ref<engine::SceneObject> tabRectTransform;
  engine::Ref<ShopWindowItemBase> shown;

  BOOST_DESCRIBE_CLASS(ShopWindowContainerOSA, (Component), (), (), (tabRectTransform))
};

// A dot that indicates a page. One of them is selected.
class ShopExBannerSlot : public engine::Component {
 public:
  void Setup(bool isSelected);

 private:
  std::vector<engine::Ref<engine::SceneObject>> imgs;  // [0] if not selected, [1] if selected
  BOOST_DESCRIBE_CLASS(ShopExBannerSlot, (Component), (), (), (imgs))
};

// App store offers as pages to swipe, inside other dialogs: shop/ex_banner. Hidden if there are
// none. Appears or disappears only when its dialog opens, so that no button moves later.
class ShopExBanner : public engine::Component {
 public:
  bool HasOffers() const { return !FindWindows().empty(); }
  // `onIapSuccess` runs after a purchase in the app store.
  void SetUp(std::function<void()> onIapSuccess);
  void UpdateView();
  void OnScrollPositionChanged(engine::Vector2 position);

  void OnCreated() override;

 private:
  std::vector<WindowViewModel> FindWindows() const;
  void IapSuccess(const EventIapSuccess&);
  void ShowPage(engine::SceneObject& page, int index);
  void SetSlots();

  ShopTabType tabType = ShopTabType::ExBanner;
  engine::Ref<engine::ListView> osa;
  engine::Ref<ShopExBannerSlot> slotPreb;
  engine::Ref<engine::SceneObject> slotContent;
  std::vector<WindowViewModel> windows;
  std::vector<engine::Ref<ShopExBannerSlot>> slots;
  int page = 0;
  std::function<void()> iapSuccess;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(ShopExBanner, (Component), (OnScrollPositionChanged), (),
                       (tabType, osa, slotPreb, slotContent))
};

}  // namespace racer::economy
