/*
 * Hands the caller's texts and retry action to the reconnect dialog through its context. Show
 * reads the context after the base class has shown the dialog, and replaces the template's texts
 * only if there is a description.
 */
#include "core/dialog/reconnect_dialog.h"

#include "engine/data/localised_text.h"
#include "engine/text/text.h"

namespace racer::core {

RACER_COMPONENT(ReconnectDialog);

void ReconnectDialog::ShowDialog(std::function<void()> action, std::string des, std::string title,
                                 std::string button) {
  if (IsOpen<ReconnectDialog>()) return;
  // The values follow the order of the struct, Title before Des, unlike the parameters.
  Open<ReconnectDialog>(ReconnectDialogContext{
      {}, std::move(title), std::move(des), std::move(button), std::move(action)});
}

void ReconnectDialog::Show() {
  Dialog::Show();
  if (dialogContext.Des.empty()) return;
  desText->SetText(dialogContext.Des);
  title->SetTerm("label_connect_error");
  buttonText->SetTerm("button_ok");
}

void ReconnectDialog::RefreshClick() {
  Close();
  if (dialogContext.RefreshAction) dialogContext.RefreshAction();
}

}  // namespace racer::core
