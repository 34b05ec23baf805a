#pragma once

#include <vector>

#include "engine/tween/curve.h"
#include "engine/tween/tween.h"
#include "home/lobby/home_bottom_item.h"

namespace racer::home {

// The bar at the foot of the home, with an item for each tab. A tile slides below the open one.
class NavBar : public engine::Component {
 public:
  // Nothing changes when it is open already or has no item.
  void ChangeModule(net::ModuleType module, bool isAnim);
  // Comes in from below.
  void AnimShowBar();
  HomeBottomItem* GetItemByType(net::ModuleType module) const;  // or null
  const std::vector<engine::Ref<HomeBottomItem>>& GetItems() const { return items; }

  void OnCreated() override;

 private:
  void OnScreenChange();
  void FocusMove(net::ModuleType module, bool isAnim);

  std::vector<engine::Ref<HomeBottomItem>> items;  // from the left
  engine::Ref<engine::RectTransform> focusRect;    // the tile
  engine::Curve aniCurve;
  net::ModuleType currentModuleType = net::ModuleType::None;
  engine::Tween positionTween, showTween;

  BOOST_DESCRIBE_CLASS(NavBar, (Component), (), (), (items, focusRect, aniCurve))
};

}  // namespace racer::home
