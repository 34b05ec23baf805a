#pragma once

#include "core/screen/layout.h"
#include "engine/base/delegate.h"
#include "engine/tween/tween.h"
#include "engine/ui/appearance.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/popup.h"

namespace racer::ui {

// Base class of the opening animations. A bubble without an opening animation on its object stays
// invisible.
class TipsBubbleShowAnim : public engine::Component {
 public:
  virtual void Play() = 0;
  void Kill() { anim.Kill(); }
  void OnDestroyed() override { Kill(); }

 protected:
  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Ref<engine::RectTransform> content;  // the part that is scaled
  engine::Tween anim;

 private:
  BOOST_DESCRIBE_CLASS(TipsBubbleShowAnim, (Component), (), (canvasGroup, content), ())
};

// Scales up slightly and fades in.
class BubbleComplexShowAnim : public TipsBubbleShowAnim {
 public:
  void Play() override;

 private:
  BOOST_DESCRIBE_CLASS(BubbleComplexShowAnim, (TipsBubbleShowAnim), (), (), ())
};

// Scales up from zero.
class BubbleSampleScaleShowAnim : public TipsBubbleShowAnim {
 public:
  void Play() override;

 private:
  BOOST_DESCRIBE_CLASS(BubbleSampleScaleShowAnim, (TipsBubbleShowAnim), (), (), ())
};

// A small panel with an arrow that points at something on the screen, for example the menu of a
// clan member. It stays inside its container. It closes when its time is over or the player touches
// elsewhere. Container and panel need centered pivots on the axis along which the arrow moves.
class TipsBubbleBase : public engine::Component, public engine::Popup {
 public:
  enum class LayoutType { Horizontal, Vertical };  // the axis along which the arrow moves
  BOOST_DESCRIBE_NESTED_ENUM(LayoutType, Horizontal, Vertical)

  engine::Vector2 offset{0};          // from the target to the arrow, in world units
  float showTime = 99999;             // seconds
  bool FlipX = false, FlipY = false;  // mirror the offset
  bool FollowTarget = true;           // moves and disappears with the target
  engine::Event<> onBubbleClose;

  bool IsShowing() const { return isShowing; }
  // Points at the center of an interface element, or at the position of a 3D object.
  void ShowTips(engine::Transform& at);
  void ShowTips(engine::Vector3 worldPosition);
  // For bubbles with the arrow at the top. Without room below the target, the bubble is above it.
  void ShowTipsBelow(const engine::RectTransform& target);
  void HideTips() { OnClose(); }
  bool IsPopupOpen() const override { return isShowing && !fade; }
  void ClosePopup() override { HideTips(); }
  void SetOffset(engine::Vector2 value) { offset = value; }
  void SetLayoutType(LayoutType value);

  void OnCreated() override;
  void OnUpdate() override;
  void OnDestroyed() override;

 protected:
  // Called once, before the bubble is shown for the first time.
  virtual void InitSetup();
  // Called every frame while the bubble is shown. Closes it when it is time.
  virtual void CheckClose();
  // Fades the bubble out, then closes it.
  virtual void AutoClose();
  virtual void OnClose();

  engine::Ref<core::AdvancedLayoutElement> advancedLayoutElement;  // limits the panel's width

 private:
  void Setup();
  void CalculateRange();
  void Place(engine::Vector3 worldPosition);
  bool IsTouchedOutside() const;

  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Ref<engine::RectTransform> container, content, arrow;
  engine::Ref<engine::RectTransform> animationPivot;  // placed at the arrow's position
  LayoutType layoutType = LayoutType::Horizontal;

  bool isLoaded = false, isShowing = false;
  bool isTurned = false;             // above the target instead of below it
  float min = 0, max = 0;            // limits of the panel's position
  float arrowOffset = 0;             // how far the arrow may go beyond `min` and `max`
  engine::Vector2 contentOffset{0};  // from the arrow to the panel
  float timer = 0;
  engine::Appearance appearance;
  engine::Vector2 touchedAt{0};  // where the last touch was when the bubble opened
  engine::Ref<engine::SceneObject> sourceParent;
  float recordMaxWidth = 0;
  engine::Vector2 recordOffset{0};
  engine::Ref<TipsBubbleShowAnim> showAnim;
  engine::Tween fade;

  BOOST_DESCRIBE_CLASS(TipsBubbleBase, (Component),
                       (offset, showTime, FlipX, FlipY, FollowTarget, HideTips),
                       (advancedLayoutElement),
                       (canvasGroup, container, content, arrow, animationPivot, layoutType))
};

}  // namespace racer::ui
