#pragma once

#include "core/events/auto_refresh.h"
#include "economy/shop/shop_manager.h"
#include "economy/shop/shop_tab_view.h"
#include "economy/shop/tab_btn.h"
#include "engine/task/task.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::economy {

class ScrollWithTabComponent;

// A shop with all sections of its type, as arranged by the server. Follows the server's pushes and
// reuses views. New views are created one per frame, to keep each frame short.
class ShopPanelBase : public engine::Component {
 public:
  virtual void Init() { OnRefreshTabs(); }
  virtual void OnRefreshTabs();

  void OnCreated() override;
  void OnFirstFrame() override;

 protected:
  // Called when shopItemList has grown or is complete.
  virtual void OnTabsShown() {}
  // Animates the cards of a new section.
  virtual void PopIn(ShopTabView&) {}
  bool IsComplete() const { return !engine::IsTaskRunning(showing); }

  std::vector<TabViewModel> tabViewModels;
  std::vector<engine::Ref<ShopTabView>> shopItemList;  // views of the tabs that have a template
  engine::Ref<engine::RectTransform> content;

 private:
  void OnRefreshGoods(const EventGoodsUpdate& update);
  engine::Task<> ShowTabs();

  ShopTabType tabType = ShopTabType::None;
  engine::TaskId showing = 0;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(ShopPanelBase, (Component), (), (content), (tabType))
};

// The main shop, with a button for each section.
class ShopPanel : public ShopPanelBase {
 public:
  void OnRefreshTabs() override;
  // Scrolls once all sections are in place.
  void ScrollTo(std::int32_t tabId);

 protected:
  void OnTabsShown() override;
  void PopIn(ShopTabView& tab) override;

 private:
  engine::Task<> ScrollWhenComplete(std::int32_t tabId);

  engine::Ref<TabBtn> shopTabBtn;  // template of a button
  engine::Ref<engine::SceneObject> tabBtnContent;
  engine::Ref<ScrollWithTabComponent> scrollWithTabComponent;
  std::optional<ui::InstantiatePool<TabBtn>> tabBtnPool;

  BOOST_DESCRIBE_CLASS(ShopPanel, (ShopPanelBase), (), (),
                       (shopTabBtn, tabBtnContent, scrollWithTabComponent))
};

}  // namespace racer::economy
