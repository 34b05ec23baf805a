/*
 * Shows a toast in place of the one that is open. The text overload only builds a context, and the
 * context overload drops repeats before it closes and opens anything. Show fills the views from
 * the context and starts the closing timer.
 */
#include "core/dialog/tips_dialog.h"

#include "core/settings/timer.h"
#include "engine/text/text.h"

namespace racer::core {

RACER_COMPONENT(TipsDialog);

void TipsDialog::ShowDialog(std::string tips, std::string title) {
  // The context takes the title before the message, the reverse of this method's parameters.
  ShowDialog({{}, std::move(title), std::move(tips), 0, DefaultShowTime});
}

void TipsDialog::ShowDialog(TipsDialogCtx dialogCtx) {
  if (SameDialogShowing(dialogCtx)) return;
  core::Close<TipsDialog>();
  Open<TipsDialog>(std::move(dialogCtx));
}

// Compares only the texts, so a repeat with another offset or show time is also dropped and the
// running timer isn't extended.
bool TipsDialog::SameDialogShowing(const TipsDialogCtx& dialogCtx) {
  const auto* shown = FindOpen<TipsDialog>();
  return shown && shown->dialogContext.ContextTxt == dialogCtx.ContextTxt &&
         shown->dialogContext.TitleTxt == dialogCtx.TitleTxt;
}

void TipsDialog::Show() {
  Dialog::Show();
  tipsTitle->SetText(dialogContext.TitleTxt);
  tipsTitle->GetObject().SetActive(!dialogContext.TitleTxt.empty());
  tipsMsg->SetText(dialogContext.ContextTxt);
  tipsMsg->AlignByLines();
  frameRect->SetAnchoredPosition({0, static_cast<float>(dialogContext.OffsetY)});
  // Waits in real time, so that the toast also closes during a pause.
  Timer::ScheduleRealtime(
      dialogContext.ShowTime, [this] { Close(); }, *this);
}

}  // namespace racer::core
