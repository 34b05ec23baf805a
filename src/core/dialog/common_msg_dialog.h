#pragma once

#include "core/dialog/dialog.h"

namespace racer::engine {
class Button;
class Text;
}  // namespace racer::engine

namespace racer::core {

struct CommonMsgDialogCtx : DialogContext {
  static constexpr int OrderOfDialog = -32767;  // normal: above the dialogs that are already open
  static constexpr int OrderAboveLoading = 32667;
  static constexpr int OrderAboveAll = 32766;

  CommonMsgDialogCtx();

  std::string Title;  // defaults to "Confirm" in the player's language
  std::string Msg;
  std::string BtnTxtPositive, BtnTxtNegative;  // a button without text is hidden
  std::function<void()> PositiveAction, NegativeAction, CloseClickAction;
  std::function<void()> OnCloseEvent;  // called however the box closes, before the button's action
  bool ShowCloseBtn = false;           // also lets a tap outside the box close it
  int SortingOrder = OrderOfDialog;    // OrderAboveLoading and OrderAboveAll make the box urgent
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
  // The back key acts like the first of these buttons that the box has: close, negative, positive.
  // It does not act like the positive button at OrderAboveAll, for example after a lost connection.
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
  engine::Ref<engine::Button> bgCloseBtn;  // the area around the box

  BOOST_DESCRIBE_CLASS(CommonMsgDialog, (Dialog<CommonMsgDialogCtx>),
                       (OnPositiveBtnClick, OnNegativeBtnClick, OnCloseBtnClick), (),
                       (canvas, titleTxt, msgTxt, btnPositiveTxt, btnNegativeTxt, positiveBtn,
                        negativeBtn, closeBtn, bgCloseBtn))
};

}  // namespace racer::core
