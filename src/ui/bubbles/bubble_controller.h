#pragma once

#include "engine/base/singleton.h"
#include "ui/bubbles/text_tips_bubble.h"

namespace racer::ui {

// Shows explanations in text bubbles, for all screens. ShowTextBubble shows them below the target,
// ShowFlipYTextBubble above it. A new text replaces the previous text.
//
//   BubbleController::Instance().ShowTextBubble({text, title}, icon.GetTransform());
class BubbleController : public engine::MonoSingleton<BubbleController> {
 public:
  using Setter = TextTipsBubble::Setter;

  // Created from its template at first use. Lives as long as the process.
  static BubbleController& Instance();

  // Sets the function that returns the interface camera. It is called for each bubble.
  static void SetupCameraGetter(std::function<engine::Camera*()> value) {
    getter = std::move(value);
  }

  TextTipsBubble& ShowTextBubble(const TextTipsBubbleCtx& ctx, engine::Transform& at,
                                 const Setter& setter = {}, float displayTime = 5,
                                 float maxWidth = 0, float setLineDis = 0);
  // Stays until the player touches elsewhere.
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
