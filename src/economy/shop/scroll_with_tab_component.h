#pragma once

#include <vector>

#include "engine/tween/tween.h"
#include "engine/widgets/scroll_view.h"

namespace racer::economy {

class ShopTabView;
class TabBtn;

// Synchronizes a long page with the buttons of its sections. A button scrolls to its section, and
// the section that fills most of the view highlights its button.
class ScrollWithTabComponent : public engine::Component {
 public:
  // Sections and buttons must be in page order. The selection is kept.
  void Init(std::vector<engine::Ref<ShopTabView>> views, std::vector<engine::Ref<TabBtn>> buttons);
  // Does nothing if there is no such section.
  void ScrollToItem(std::int32_t tabId, std::int32_t windowId = -1);
  void OnValueChange(engine::Vector2 position);

 private:
  void SetButton(int index);
  void ShowButton(const engine::RectTransform& button);
  void ScrollContentToPos(const ShopTabView& target, float offset);
  float Clamp(float offset) const;
  int FindNext(int step) const;
  bool CanShow(int index) const;

  engine::Ref<engine::RectTransform> content, viewPort;
  engine::Ref<engine::ScrollView> scrollView;
  engine::Ref<engine::ScrollView> buttonScroll;  // scrolls the buttons
  std::vector<engine::Ref<ShopTabView>> shopItemList;
  std::vector<engine::Ref<TabBtn>> shopTabBtnList;
  engine::Vector2 lastV2{0};
  int curIndex = -1;
  engine::Tween scrolling;

  BOOST_DESCRIBE_CLASS(ScrollWithTabComponent, (Component), (OnValueChange), (),
                       (content, viewPort, scrollView, buttonScroll))
};

}  // namespace racer::economy
