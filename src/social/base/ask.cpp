/*
 * Fills a common message dialog with the given texts and localised button labels, then opens it.
 * Only the positive button gets an action, so cancelling reports nothing to the caller.
 */
#include "social/base/ask.h"

#include "core/dialog/common_msg_dialog.h"
#include "engine/data/localisation.h"

namespace racer::social {

void Ask(std::string title, std::string message, std::function<void()> onConfirm) {
  core::CommonMsgDialogCtx question;
  question.Title = std::move(title);
  question.Msg = std::move(message);
  question.BtnTxtPositive = engine::Localise("label_confirm");
  question.BtnTxtNegative = engine::Localise("label_cancel");
  question.PositiveAction = std::move(onConfirm);
  core::Open<core::CommonMsgDialog>(std::move(question));
}

}  // namespace racer::social
