#pragma once

#include "core/dialog/dialog.h"

namespace racer::engine {
class Text;
}

namespace racer::core {

struct TipsDialogCtx : DialogContext {
  std::string TitleTxt, ContextTxt;
  int OffsetY = 0;     // of the toast, in canvas units
  float ShowTime = 4;  // seconds
};

// A toast: a short message that closes by itself. At most one is open. A new message replaces it,
// but the same message again is ignored.
//
//   TipsDialog::ShowDialog(Localise("info_friend_request_sent"));
class TipsDialog : public Dialog<TipsDialogCtx> {
 public:
  static constexpr float DefaultShowTime = 4;

  static void ShowDialog(std::string tips, std::string title = {});
  static void ShowDialog(TipsDialogCtx dialogCtx);

  void Show() override;
  bool IsTransient() const override { return true; }

 private:
  static bool SameDialogShowing(const TipsDialogCtx& dialogCtx);

  engine::Ref<engine::RectTransform> frameRect;
  engine::Ref<engine::Text> tipsTitle, tipsMsg;

  BOOST_DESCRIBE_CLASS(TipsDialog, (Dialog<TipsDialogCtx>), (), (), (frameRect, tipsTitle, tipsMsg))
};

}  // namespace racer::core
