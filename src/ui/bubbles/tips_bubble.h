#pragma once

#include "core/screen/layout.h"
#include "engine/base/delegate.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"

namespace racer::ui {

// How a bubble appears. Without one on its object a bubble stays invisible.
class TipsBubbleShowAnim : public engine::Component {
 public:
  virtual void Play() = 0;
  void Kill() { anim.Kill(); }
  void OnDestroyed() override { Kill(); }

 protected:
  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Ref<engine::RectTransform> content;  // what grows
  engine::Tween anim;

 private:
  BOOST_DESCRIBE_CLASS(TipsBubbleShowAnim, (Component), (), (canvasGroup, content), ())
};

// Grows a little and fades in.
class BubbleComplexShowAnim : public TipsBubbleShowAnim {
 public:
  void Play() override;

 private:
  BOOST_DESCRIBE_CLASS(BubbleComplexShowAnim, (TipsBubbleShowAnim), (), (), ())
};

// Grows from nothing.
class BubbleSampleScaleShowAnim : public TipsBubbleShowAnim {
 public:
  void Play() override;

 private:
  BOOST_DESCRIBE_CLASS(BubbleSampleScaleShowAnim, (TipsBubbleShowAnim), (), (), ())
};

// A small panel whose arrow points at something on the screen, such as the actions on a clan
// member. It stays inside its container, and closes after its time or at a touch elsewhere. The
// pivots of container and panel are in the middle along the axis on which the arrow slides.
class TipsBubbleBase : public engine::Component {
 public:
  enum class LayoutType { Horizontal, Vertical };  // along which the arrow slides
  BOOST_DESCRIBE_NESTED_ENUM(LayoutType, Horizontal, Vertical)

  engine::Vector2 offset{0};          // from the target to the arrow, in the world
  float showTime = 99999;             // seconds
  bool FlipX = false, FlipY = false;  // of the offset
  bool FollowTarget = true;           // moves, and ends, with the target
  engine::Event<> onBubbleClose;

  bool IsShowing() const { return isShowing; }
  // At the middle of an interface element, or where an object of the world stands.
  void ShowTips(engine::Transform& at);
  void ShowTips(engine::Vector3 worldPosition);
  void HideTips() { OnClose(); }
  void SetOffset(engine::Vector2 value) { offset = value; }
  void SetLayoutType(LayoutType value);

  void OnCreated() override;
  void OnUpdate() override;
  void OnDestroyed() override;

 protected:
  // Once, before it is shown for the first time.
  virtual void InitSetup();
  // Whether it is time to close; each frame while it shows.
  virtual void CheckClose();
  // Fades out, then closes.
  virtual void AutoClose();
  virtual void OnClose();

  engine::Ref<core::AdvancedLayoutElement> advancedLayoutElement;  // caps the panel's width

 private:
  void Setup();
  void CalculateRange();
  void Place(engine::Vector3 worldPosition);
  bool IsPressedElsewhere() const;

  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Ref<engine::RectTransform> container, content, arrow;
  engine::Ref<engine::RectTransform> animationPivot;  // stands where the arrow does
  LayoutType layoutType = LayoutType::Horizontal;

  bool isLoaded = false, isShowing = false;
  float min = 0, max = 0;            // where the panel may stand
  float arrowOffset = 0;             // how far beyond that the arrow may go
  engine::Vector2 contentOffset{0};  // from the arrow to the panel
  float timer = 0;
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
