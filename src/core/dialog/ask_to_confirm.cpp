/*
 * Builds a message box with localised confirm and cancel buttons and opens it. No negative action
 * is set, so cancelling only closes the box.
 */
#include "core/dialog/ask_to_confirm.h"

#include "core/dialog/common_msg_dialog.h"
#include "engine/data/localisation.h"

namespace racer::core {

void AskToConfirm(std::string title, std::string message, std::function<void()> onConfirm) {
  CommonMsgDialogCtx question;
  question.Title = std::move(title);
  question.Msg = std::move(message);
  question.BtnTxtPositive = engine::Localise("label_confirm");
  question.BtnTxtNegative = engine::Localise("label_cancel");
  question.PositiveAction = std::move(onConfirm);
  Open<CommonMsgDialog>(std::move(question));
}

}  // namespace racer::core
