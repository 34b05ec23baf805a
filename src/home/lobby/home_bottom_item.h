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

// A tab in the navigation bar. The open tab is wider and has a larger icon. Template:
// home/bottom_item.
class HomeBottomItem : public engine::Component {
 public:
  std::function<void(net::ModuleType type, bool animated)> click;

  net::ModuleType GetModuleType() const { return moduleType; }
  void Lock(bool lock);
  void Onclick();
  void SetFocusScale(bool focus, bool anim);
  // Like SetFocusScale(), but shows the open tab on a plate. Not used at present.
  void Selected(bool select, bool anim);
  // Shows a thin line between this tab and the one before it, unless either is open.
  void SetDivided(bool isDivided);

 private:
  void SetFocus(bool focus, bool anim);

  engine::Ref<engine::Icon> icon;
  engine::Ref<engine::SceneObject> lockIcon, desc, line, selectBg;
  engine::Ref<engine::SceneObject> redDot;  // contains the dot, which shows itself when needed
  engine::Ref<engine::LayoutElement> layoutElement;
  engine::Ref<engine::RectTransform> content;
  // Used by Selected(): x is the normal value, y the value while the tab is open.
  engine::Vector2 selectBgLength{180, 300}, selectPosHeight{0, 35}, selectScaleHeight{88, 132};
  float lockAlpha = 0.5f;
  net::ModuleType moduleType = net::ModuleType::None;
  bool previewOnLock = false;  // whether the tab opens before its feature is unlocked
  bool locked = false, isSelected = false;
  engine::Tween focusTween, scaleTween;

  BOOST_DESCRIBE_CLASS(HomeBottomItem, (Component), (Onclick), (),
                       (icon, lockIcon, desc, line, selectBg, redDot, layoutElement, content,
                        selectBgLength, selectPosHeight, selectScaleHeight, lockAlpha, moduleType,
                        previewOnLock))
};

}  // namespace racer::home
