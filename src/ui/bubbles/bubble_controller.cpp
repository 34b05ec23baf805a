/*
 * Gives the screens one shared pair of text bubbles and creates the object that holds them when it
 * is first needed. Each Show method renews the canvas's camera, passes the text and target to one
 * of the bubbles and returns that bubble to the caller.
 */
#include "ui/bubbles/bubble_controller.h"

#include "engine/data/templates.h"
#include "engine/scene/copy.h"

namespace racer::ui {

RACER_COMPONENT(BubbleController);

BubbleController& BubbleController::Instance() {
  if (const auto present = MonoSingleton::Instance()) return *present;
  engine::SceneObject& made =
      engine::Instantiate(engine::RequireTemplate("bubbles/BubbleController"));
  // The next calls find this same object, so it must outlive the scene in which it was made.
  made.SetIsPersistent(true);
  return made.Require<BubbleController>();
}

void BubbleController::SetupCamera() {
  // Without a getter, the canvas keeps the camera it has.
  if (getter) canvas->camera = getter();
}

TextTipsBubble& BubbleController::ShowTextBubble(const TextTipsBubbleCtx& ctx,
                                                 engine::Transform& at, const Setter& setter,
                                                 float displayTime, float maxWidth,
                                                 float setLineDis) {
  SetupCamera();
  textTipsBubble->ShowTips(ctx, at, setter, displayTime, maxWidth, setLineDis);
  return *textTipsBubble;
}

TextTipsBubble& BubbleController::ShowTextBubble(const TextTipsBubbleCtx& ctx,
                                                 engine::Vector3 worldPosition) {
  SetupCamera();
  textTipsBubble->ShowTips(ctx, worldPosition);
  return *textTipsBubble;
}

TextTipsBubble& BubbleController::ShowFlipYTextBubble(const TextTipsBubbleCtx& ctx,
                                                      engine::Transform& at, const Setter& setter) {
  SetupCamera();
  // The display time of 5 equals the default of ShowTextBubble. The zeros leave the width and the
  // line spacing unchanged.
  flipYTextTipsBubble->ShowTips(ctx, at, setter, 5, 0, 0);
  return *flipYTextTipsBubble;
}

TextTipsBubble& BubbleController::ShowFlipYTextBubble(const TextTipsBubbleCtx& ctx,
                                                      engine::Vector3 worldPosition) {
  SetupCamera();
  flipYTextTipsBubble->ShowTips(ctx, worldPosition);
  return *flipYTextTipsBubble;
}

void BubbleController::HideAllTips() {
  textTipsBubble->HideTips();
  flipYTextTipsBubble->HideTips();
}

}  // namespace racer::ui
