/*
 * Adds texts, line spacing and alignment to the basic bubble. InitSetup records the initial
 * values, ShowTips and its setter change them, and OnClose puts them back, so one bubble can serve
 * callers with different settings.
 */
#include "ui/bubbles/text_tips_bubble.h"

namespace racer::ui {

RACER_COMPONENT(TextTipsBubble);

void TextTipsBubble::InitSetup() {
  TipsBubbleBase::InitSetup();
  originOffset = offset;
  originShowTime = showTime;
  recordLineDis = tipText->GetLineHeight();
  options = tipText->GetAlignment();
}

void TextTipsBubble::ShowTips(const TextTipsBubbleCtx& ctx, engine::Transform& at,
                              const Setter& setter, float displayTime, float maxWidth,
                              float setLineDis) {
  if (advancedLayoutElement && std::abs(maxWidth) >= 0.001f) {
    advancedLayoutElement->SetMaxWidth(maxWidth);
  }
  showTime = displayTime;
  // A setLineDis of 20 adds 0.2 to the recorded line height. Starting from the recorded value
  // keeps repeated calls from adding up.
  tipText->SetLineHeight(recordLineDis + setLineDis / 100);
  SetTexts(ctx);
  // Runs before the base class places the bubble, so a changed offset already affects the
  // position.
  if (setter) setter(*this);
  TipsBubbleBase::ShowTips(at);
}

void TextTipsBubble::ShowTips(const TextTipsBubbleCtx& ctx, engine::Vector3 worldPosition) {
  SetTexts(ctx);
  TipsBubbleBase::ShowTips(worldPosition);
}

void TextTipsBubble::SetTexts(const TextTipsBubbleCtx& ctx) {
  tipText->SetText(ctx.str);
  titleText->SetText(ctx.title);
  titleText->GetObject().SetActive(!ctx.title.empty());
  dialog = core::Dialog<>::GetTop();
  isInDialog = bool(dialog);
}

void TextTipsBubble::CheckClose() {
  // isInDialog tells a dialog that has gone from one that never existed.
  if (isInDialog && !dialog) return OnClose();
  TipsBubbleBase::CheckClose();
}

void TextTipsBubble::AutoClose() {
  TipsBubbleBase::AutoClose();
  tipText->SetLineHeight(recordLineDis);
}

void TextTipsBubble::OnClose() {
  if (!IsShowing()) return;
  TipsBubbleBase::OnClose();
  offset = originOffset;
  showTime = originShowTime;
  tipText->SetAlignment(options);
  titleText->SetAlignment(options);
  tipText->SetLineHeight(recordLineDis);
  FollowTarget = false;
}

}  // namespace racer::ui
