/*
 * Registers example openings of three dialogs. The macro adds each function to the sample list
 * during static initialisation, but the body, with its text lookups, runs only when the sample is
 * opened.
 */
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/open.h"
#include "core/dialog/reconnect_dialog.h"
#include "core/dialog/samples.h"
#include "core/dialog/tips_dialog.h"
#include "engine/data/localisation.h"

namespace racer::core {

using engine::Localise;

RACER_SAMPLE(CommonMsgDialog) {
  CommonMsgDialogCtx question;
  question.Msg = Localise("account_switch", "Google");
  question.BtnTxtPositive = Localise("label_continue");
  question.BtnTxtNegative = Localise("label_cancel");
  question.ShowCloseBtn = true;
  Open<CommonMsgDialog>(std::move(question));
}

// Listed under CommonMsgDialog with the state "Notice"; the sample above has an empty state.
RACER_SAMPLE(CommonMsgDialog, Notice) {
  CommonMsgDialogCtx notice;
  notice.Title = Localise("label_connect_error");
  notice.Msg = Localise("info_connect_error");
  notice.BtnTxtPositive = Localise("button_retry");
  Open<CommonMsgDialog>(std::move(notice));
}

// The context has no description, so Show leaves the template's texts alone.
RACER_SAMPLE(ReconnectDialog) { Open<ReconnectDialog>(ReconnectDialogContext()); }

RACER_SAMPLE(TipsDialog) { Open<TipsDialog>(TipsDialogCtx{{}, {}, Localise("tip_name_num")}); }

}  // namespace racer::core
