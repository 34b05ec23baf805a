#pragma once

#include "core/dialog/dialog.h"

namespace racer::engine {
class Button;
class Text;
}  // namespace racer::engine

namespace racer::core {

struct CommonMsgDialogCtx : DialogContext {
  static constexpr int OrderOfDialog = -32767;  // as the dialogs below it have it
  static constexpr int OrderAboveLoading = 32667;
  static constexpr int OrderAboveAll = 32766;

  CommonMsgDialogCtx();

  std::string Title;  // "Confirm" in the player's language, unless set
  std::string Msg;
  std::string BtnTxtPositive, BtnTxtNegative;  // a button without caption is hidden
  std::function<void()> PositiveAction, NegativeAction, CloseClickAction;
  std::function<void()> OnCloseEvent;  // however it closes, before the button's own action
  bool ShowCloseBtn = false;           // a touch beside the box closes it then, too
  int SortingOrder = OrderOfDialog;    // one of the others for what cannot wait
};

// The message box: a question with up to two buttons, or a notice with one.
//
//   CommonMsgDialogCtx ctx;
//   ctx.Msg = Localise("info_delete_friend");
//   ctx.BtnTxtPositive = Localise("button_ok");
//   ctx.PositiveAction = [id] { DeleteFriend(id); };
//   core::Open<CommonMsgDialog>(std::move(ctx));
class CommonMsgDialog : public Dialog<CommonMsgDialogCtx> {
 public:
  void Show() override;
  // Answers with the button that says no, or the only one of a notice. What stands above all, such
  // as a lost connection, has no way back.
  bool HandleBackEvent() override;
  bool IsUrgent() const override {
    return dialogContext.SortingOrder != CommonMsgDialogCtx::OrderOfDialog;
  }
  void OnPositiveBtnClick();
  void OnNegativeBtnClick();
  void OnCloseBtnClick();

 private:
  void SetCanvas() override;
  void OnClosed() override {
    if (dialogContext.OnCloseEvent) dialogContext.OnCloseEvent();
  }
  void SetContent();

  engine::Ref<engine::Canvas> canvas;
  engine::Ref<engine::Text> titleTxt, msgTxt, btnPositiveTxt, btnNegativeTxt;
  engine::Ref<engine::SceneObject> positiveBtn, negativeBtn, closeBtn;
  engine::Ref<engine::Button> bgCloseBtn;  // all around the box

  BOOST_DESCRIBE_CLASS(CommonMsgDialog, (Dialog<CommonMsgDialogCtx>),
                       (OnPositiveBtnClick, OnNegativeBtnClick, OnCloseBtnClick), (),
                       (canvas, titleTxt, msgTxt, btnPositiveTxt, btnNegativeTxt, positiveBtn,
                        negativeBtn, closeBtn, bgCloseBtn))
};

}  // namespace racer::core
