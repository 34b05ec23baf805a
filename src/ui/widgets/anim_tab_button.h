#pragma once

#include "engine/base/delegate.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas_group.h"

namespace racer::ui {

// A tab of a TabBarController. When selected, a large icon with a title replaces its small one.
class AnimTabButton : public engine::Component {
 public:
  engine::Ref<engine::Graphic> iconImage, iconBigImage;
  engine::Ref<engine::CanvasGroup> iconBigBg;
  engine::Ref<engine::Text> titleText;

  using ClickAction = engine::Delegate<void(int index)>;
  void SetOnSelection(int newIndex, ClickAction onClick);
  void SetSelected(bool isSelected, float animDuration);
  void SelectState(float duration);
  void NotSelectState(float duration);
  // Played when the player taps the tab that is already selected.
  void ClickAnim();

  virtual void OnClick();
  virtual void OnSelected() {}
  virtual void OnUnSelected() {}
  virtual void RepeatClick() {}

  void OnCreated() override;

 private:
  int index = -1;
  ClickAction onClickAction;
  engine::Tween clickAnimSeq;
  float bigIconInitPosY = 0, bigIconInitScale = 1;

  BOOST_DESCRIBE_CLASS(AnimTabButton, (engine::Component),
                       (iconImage, iconBigImage, iconBigBg, titleText, OnClick), (), ())
};

}  // namespace racer::ui
