/*
 * Fills the message box from its context and turns clicks into the context's callbacks. Each click
 * handler closes the box before it runs its action, so the action can open another dialog without
 * this box in the way.
 */
#include "core/dialog/common_msg_dialog.h"

#include "core/kits/dizoz_ivi.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/widgets/button.h"

namespace racer::core {

RACER_COMPONENT(CommonMsgDialog);

CommonMsgDialogCtx::CommonMsgDialogCtx() : Title(engine::Localise("label_confirm")) {}

void CommonMsgDialog::Show() {
  Dialog::Show();
  SetContent();
}

void CommonMsgDialog::SetContent() {
  const CommonMsgDialogCtx& ctx = dialogContext;
  titleTxt->SetText(ctx.Title);
  msgTxt->SetText(ctx.Msg);
  msgTxt->AlignByLines();
  btnPositiveTxt->SetText(ctx.BtnTxtPositive);
  btnNegativeTxt->SetText(ctx.BtnTxtNegative);
  DizozIvi::SetActiveVirtual(closeBtn, ctx.ShowCloseBtn);
  bgCloseBtn->interactable = ctx.ShowCloseBtn;
  DizozIvi::SetActiveVirtual(positiveBtn, !ctx.BtnTxtPositive.empty());
  DizozIvi::SetActiveVirtual(negativeBtn, !ctx.BtnTxtNegative.empty());
}

void CommonMsgDialog::SetCanvas() {
  Dialog::SetCanvas();
  // Runs after the base class, so an urgent box ends up with its fixed order, while a normal one
  // keeps the order it got there.
  if (IsUrgent()) canvas->SetOrder(dialogContext.SortingOrder);
}

bool CommonMsgDialog::HandleBackEvent() {
  if (dialogContext.ShowCloseBtn) {
    OnCloseBtnClick();
  } else if (!dialogContext.BtnTxtNegative.empty()) {
    OnNegativeBtnClick();
  } else if (dialogContext.SortingOrder != CommonMsgDialogCtx::OrderAboveAll) {
    OnPositiveBtnClick();
  }
  // True even if no button was used. Otherwise ProcessEscapeRequest could go on to the back button
  // and close a box that must stay open.
  return true;
}

void CommonMsgDialog::OnPositiveBtnClick() {
  Close();
  if (dialogContext.PositiveAction) dialogContext.PositiveAction();
}

void CommonMsgDialog::OnNegativeBtnClick() {
  Close();
  if (dialogContext.NegativeAction) dialogContext.NegativeAction();
}

void CommonMsgDialog::OnCloseBtnClick() {
  Close();
  if (dialogContext.CloseClickAction) dialogContext.CloseClickAction();
}

}  // namespace racer::core
