#pragma once

#include "engine/base/singleton.h"
#include "ui/bubbles/text_tips_bubble.h"

namespace racer::ui {

// The text bubbles of all screens: one below what it points at, and one above it (FlipY). Showing
// another text replaces the one before.
//
//   BubbleController::Instance().ShowTextBubble({Localise("item_desc"), name},
//   icon.GetTransform());
class BubbleController : public engine::MonoSingleton<BubbleController> {
 public:
  using Setter = TextTipsBubble::Setter;

  // Made from its template at first use; it stays for the whole process.
  static BubbleController& Instance();

  // The camera of the interface, asked for at each show.
  static void SetupCameraGetter(std::function<engine::Camera*()> value) {
    getter = std::move(value);
  }

  TextTipsBubble& ShowTextBubble(const TextTipsBubbleCtx& ctx, engine::Transform& at,
                                 const Setter& setter = {}, float displayTime = 5,
                                 float maxWidth = 0, float setLineDis = 0);
  // Closes at a touch elsewhere only.
  TextTipsBubble& ShowTextBubble(const TextTipsBubbleCtx& ctx, engine::Vector3 worldPosition);
  TextTipsBubble& ShowFlipYTextBubble(const TextTipsBubbleCtx& ctx, engine::Transform& at,
                                      const Setter& setter = {});
  TextTipsBubble& ShowFlipYTextBubble(const TextTipsBubbleCtx& ctx, engine::Vector3 worldPosition);
  void HideAllTips();

 private:
  static inline std::function<engine::Camera*()> getter;

  void SetupCamera();

  engine::Ref<engine::Canvas> canvas;
  engine::Ref<TextTipsBubble> textTipsBubble, flipYTextTipsBubble;

  BOOST_DESCRIBE_CLASS(BubbleController, (Component), (), (),
                       (canvas, textTipsBubble, flipYTextTipsBubble))
};

}  // namespace racer::ui
