#pragma once

#include <vector>

#include "engine/tween/curve.h"
#include "engine/tween/tween.h"
#include "home/lobby/home_bottom_item.h"

namespace racer::home {

// The bar at the bottom of the home, with an item for each tab. A tile slides under the open one.
class NavBar : public engine::Component {
 public:
  // Does nothing if the tab is already open or has no item.
  void ChangeModule(net::ModuleType module, bool isAnim);
  // Slides the bar in from below.
  void AnimShowBar();
  HomeBottomItem* GetItemByType(net::ModuleType module) const;  // or null
  const std::vector<engine::Ref<HomeBottomItem>>& GetItems() const { return items; }

  void OnCreated() override;

 private:
  void OnScreenChange();
  void FocusMove(net::ModuleType module, bool isAnim);

  std::vector<engine::Ref<HomeBottomItem>> items;  // from the left
  engine::Ref<engine::RectTransform> focusRect;    // the tile under the open item
  engine::Curve aniCurve;
  net::ModuleType currentModuleType = net::ModuleType::None;
  engine::Tween positionTween, showTween;

  BOOST_DESCRIBE_CLASS(NavBar, (Component), (), (), (items, focusRect, aniCurve))
};

}  // namespace racer::home
