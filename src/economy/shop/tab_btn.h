/*
 * Declares a tab button that keeps a click handler from Init and runs it on a click.
 */
#pragma once

#include <functional>

#include "engine/scene/scene_object.h"

namespace racer::engine {
class Text;
}
namespace racer::ui {
class AnimatedButton;
struct RedDotNode;
}  // namespace racer::ui

namespace racer::economy {

// The button of a shop section.
class TabBtn : public engine::Component {
 public:
  std::int32_t TabId = 0;

  void Init(const std::string& text, std::function<void()> action, const std::string& redDotKey);
  void SetSelect(bool isSelected);
  // Init must have stored a non-empty action first, because calling an empty std::function throws
  // std::bad_function_call.
  void OnClick() { action(); }

 private:
  void SetRedDot(const std::string& key);
  void SetBtnText(const std::string& text);

  // Both must be set, because SetSelect uses them without a check. The labels may be null.
  engine::Ref<engine::SceneObject> selectBtn, unSelectBtn;
  engine::Ref<engine::Text> selectText, unSelectText;
  engine::Ref<engine::SceneObject> redDot;
  std::function<void()> action;

  BOOST_DESCRIBE_CLASS(TabBtn, (Component), (OnClick), (),
                       (selectBtn, unSelectBtn, selectText, unSelectText, redDot))
};

}  // namespace racer::economy
