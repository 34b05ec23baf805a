/*
 * Opens two payment dialogs with made-up content, so that they can be viewed without a purchase.
 */
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/samples.h"
#include "economy/payment/store_screens.h"
#include "engine/data/localisation.h"
#include "ui/items/res_display_handler.h"

namespace racer::economy {

RACER_SAMPLE(StoreSheetDialog) {
  constexpr int Gem = 901;
  const std::string name = ui::ResDisplayHandler::GetResourcesNumDesc({Gem, 500});
  // The answer callback is null. The dialog checks for that when it closes, so no answer here buys
  // anything.
  core::Open<StoreSheetDialog>(StoreSheetCtx{{}, name, "$4.99", nullptr});
}

RACER_SAMPLE(CommonMsgDialog, PaidInVain) {
  core::CommonMsgDialogCtx ctx;
  ctx.Title = engine::Localise("label_notice");
  ctx.Msg = engine::Localise("ui_receipt_kept");
  ctx.BtnTxtPositive = engine::Localise("button_ok");
  core::Open<core::CommonMsgDialog>(std::move(ctx));
}

}  // namespace racer::economy
