#pragma once

#include "core/dialog/dialog.h"
#include "engine/text/text.h"
#include "ui/bubbles/tips_bubble.h"

namespace racer::ui {

// The texts of a bubble. The title may be empty.
struct TextTipsBubbleCtx {
  TextTipsBubbleCtx(std::string str, std::string title = {})
      : title(std::move(title)), str(std::move(str)) {}
  std::string title, str;
};

// A bubble with a text. Changes that ShowTips or its setter makes are reset when the bubble closes.
// The bubble closes with the dialog over which it was shown.
class TextTipsBubble : public TipsBubbleBase {
 public:
  // Adjusts the bubble before it is shown, for example its offset.
  using Setter = std::function<void(TextTipsBubble&)>;

  // A maxWidth of 0 means the default. setLineDis adds line spacing, in percent of the font size.
  void ShowTips(const TextTipsBubbleCtx& ctx, engine::Transform& at, const Setter& setter,
                float displayTime, float maxWidth, float setLineDis);
  // Keeps the current display time and width.
  void ShowTips(const TextTipsBubbleCtx& ctx, engine::Vector3 worldPosition);
  using TipsBubbleBase::ShowTips;

  engine::Text& GetTipText() const { return *tipText; }
  engine::Text& GetTitleText() const { return *titleText; }

 protected:
  void InitSetup() override;
  void CheckClose() override;
  void AutoClose() override;
  void OnClose() override;

 private:
  void SetTexts(const TextTipsBubbleCtx& ctx);

  engine::Ref<engine::Text> tipText, titleText;
  engine::Ref<core::Dialog<>> dialog;
  bool isInDialog = false;
  engine::Vector2 originOffset{0};
  float originShowTime = 0, recordLineDis = 0;
  engine::TextAlignment options = engine::TextAlignment::Left;

  BOOST_DESCRIBE_CLASS(TextTipsBubble, (TipsBubbleBase), (), (), (tipText, titleText))
};

}  // namespace racer::ui
