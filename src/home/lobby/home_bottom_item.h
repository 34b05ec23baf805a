#pragma once

#include <functional>

#include "engine/scene/rect_transform.h"
#include "engine/tween/tween.h"
#include "net/config/player_records.h"

namespace racer::engine {
class Icon;
class LayoutElement;
}  // namespace racer::engine

namespace racer::home {

// A tab in the navigation bar: "home/bottom_item". The open one is wider, and its icon larger.
class HomeBottomItem : public engine::Component {
 public:
  std::function<void(net::ModuleType type, bool animated)> click;

  net::ModuleType GetModuleType() const { return moduleType; }
  void Lock(bool lock);
  void Onclick();
  void SetFocusScale(bool focus, bool anim);
  // Another look for the open one: on a plate, and higher.
  void Selected(bool select, bool anim);
  // A thin line parts it from the one before it, unless one of both is open.
  void SetDivided(bool isDivided);

 private:
  void SetFocus(bool focus, bool anim);

  engine::Ref<engine::Icon> icon;
  engine::Ref<engine::SceneObject> lockIcon, desc, line, selectBg;
  engine::Ref<engine::SceneObject> redDot;  // holds the dot, which knows by itself when to show
  engine::Ref<engine::LayoutElement> layoutElement;
  engine::Ref<engine::RectTransform> content;
  // Usually, and while selected.
  engine::Vector2 selectBgLength{180, 300}, selectPosHeight{0, 35}, selectScaleHeight{88, 132};
  float lockAlpha = 0.5f;
  net::ModuleType moduleType = net::ModuleType::None;
  bool previewOnLock = false;  // opens before its feature does
  bool locked = false, isSelected = false;
  engine::Tween focusTween, scaleTween;

  BOOST_DESCRIBE_CLASS(HomeBottomItem, (Component), (Onclick), (),
                       (icon, lockIcon, desc, line, selectBg, redDot, layoutElement, content,
                        selectBgLength, selectPosHeight, selectScaleHeight, lockAlpha, moduleType,
                        previewOnLock))
};

}  // namespace racer::home
