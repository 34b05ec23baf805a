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
  // A thin line parts it from the one before it, unless one of both is open.
  void SetDivided(bool isDivided);

 private:
  void SetFocus(bool focus, bool anim);

  engine::Ref<engine::Icon> icon;
  engine::Ref<engine::SceneObject> lockIcon, desc, line;
  engine::Ref<engine::SceneObject> redDot;  // holds the dot, which knows by itself when to show
  engine::Ref<engine::LayoutElement> layoutElement;
  float lockAlpha = 0.5f;
  net::ModuleType moduleType = net::ModuleType::None;
  bool previewOnLock = false;  // opens before its feature does
  bool locked = false;
  engine::Tween focusTween, scaleTween;

  BOOST_DESCRIBE_CLASS(HomeBottomItem, (Component), (Onclick), (),
                       (icon, lockIcon, desc, line, redDot, layoutElement, lockAlpha, moduleType,
                        previewOnLock))
};

}  // namespace racer::home
