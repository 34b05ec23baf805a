#pragma once

#include <string>

#include "engine/tween/tween.h"
#include "engine/ui/pointer_events.h"

namespace racer::engine {
class Button;
}

namespace racer::ui {

// Adds feedback to the engine's Button on the same object. It shrinks while pressed, or grows in
// front of its neighbors, and plays a sound when clicked. Not needed for an AnimatedButton.
class ButtonDownEffect : public engine::Component,
                         public engine::PointerDownHandler,
                         public engine::PointerUpHandler,
                         public engine::PointerEnterHandler,
                         public engine::PointerExitHandler {
 public:
  void OnCreated() override;
  void OnDestroyed() override { tweener.Kill(); }
  void OnPointerDown(engine::PointerEvent&) override;
  void OnPointerUp(engine::PointerEvent&) override;
  // Update the effect when the finger leaves or re-enters the button while it is down.
  void OnPointerEnter(engine::PointerEvent&) override;
  void OnPointerExit(engine::PointerEvent&) override;

 private:
  bool IsPressable() const;
  void Press();
  void ScaleTo(const engine::Vector3& scale);
  void PlayClipWithLoad();

  bool isPlayPressSound = true, useScale = true;
  bool isZoomIn = false;  // grows instead of shrinking
  engine::Vector3 zoomInScale{1.5f}, zoomOutScale{0.9f};
  std::string audioClip;  // empty: the default

  engine::Ref<engine::Button> selfButton;
  engine::Vector3 originalScale{1};
  bool isDownButton = false;
  engine::Tween tweener;

  BOOST_DESCRIBE_CLASS(ButtonDownEffect, (Component), (), (),
                       (isPlayPressSound, useScale, isZoomIn, zoomInScale, zoomOutScale, audioClip))
};

}  // namespace racer::ui
