#pragma once

#include "core/dialog/dialog.h"
#include "engine/text/text.h"
#include "ui/bubbles/tips_bubble.h"

namespace racer::ui {

// The words of a bubble; the title may be empty.
struct TextTipsBubbleCtx {
  TextTipsBubbleCtx(std::string str, std::string title = {})
      : title(std::move(title)), str(std::move(str)) {}
  std::string title, str;
};

// A bubble of words. What a call or its setter changes lasts until the bubble closes. It goes with
// the dialog over which it was shown.
class TextTipsBubble : public TipsBubbleBase {
 public:
  // Adjusts the bubble before it shows, its offset for instance.
  using Setter = std::function<void(TextTipsBubble&)>;

  // A width of 0 keeps the usual one. The distance between lines is in hundredths of the letters'
  // size.
  void ShowTips(const TextTipsBubbleCtx& ctx, engine::Transform& at, const Setter& setter,
                float displayTime, float maxWidth, float setLineDis);
  // Keeps the time and width that it has.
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
