#pragma once

#include "core/events/news.h"
#include "economy/shop/shop_manager.h"
#include "economy/shop/shop_tab_view.h"
#include "economy/shop/tab_btn.h"
#include "engine/task/task.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::economy {

class ScrollWithTabComponent;

// A shop: all sections of its kind as the server has arranged them. It follows the server's
// changes; views of a style that is still needed are used again. New ones come one in each frame,
// so that none of these takes long.
class ShopPanelBase : public engine::Component {
 public:
  virtual void Init() { OnRefreshTabs(); }
  virtual void OnRefreshTabs();

  void OnCreated() override;
  void OnFirstFrame() override;

 protected:
  // The shopItemList has grown, or is complete.
  virtual void OnTabsShown() {}
  // How the cards of a new section appear.
  virtual void PopIn(ShopTabView&) {}
  bool IsComplete() const { return !engine::IsTaskRunning(showing); }

  std::vector<TabViewModel> tabViewModels;
  std::vector<engine::Ref<ShopTabView>> shopItemList;  // of the tabViewModels that can be shown
  engine::Ref<engine::RectTransform> content;

 private:
  void OnRefreshGoods(const EventGoodsUpdate& update);
  engine::Task<> ShowTabs();

  ShopTabType tabType = ShopTabType::None;
  engine::TaskId showing = 0;
  core::News news;

  BOOST_DESCRIBE_CLASS(ShopPanelBase, (Component), (), (content), (tabType))
};

// The main shop, with a button for each section.
class ShopPanel : public ShopPanelBase {
 public:
  void OnRefreshTabs() override;
  // When the sections have found their places.
  void ScrollTo(std::int32_t tabId);

 protected:
  void OnTabsShown() override;
  void PopIn(ShopTabView& tab) override;

 private:
  engine::Task<> ScrollWhenComplete(std::int32_t tabId);
  void OnTabClick(std::int32_t tabId);

  engine::Ref<TabBtn> shopTabBtn;  // the template of a button
  engine::Ref<engine::SceneObject> tabBtnContent;
  engine::Ref<ScrollWithTabComponent> scrollWithTabComponent;
  std::optional<ui::InstantiatePool<TabBtn>> tabBtnPool;

  BOOST_DESCRIBE_CLASS(ShopPanel, (ShopPanelBase), (), (),
                       (shopTabBtn, tabBtnContent, scrollWithTabComponent))
};

}  // namespace racer::economy
