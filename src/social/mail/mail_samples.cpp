/*
 * Registers samples that open the mail dialogs. Those for a single mail pick it from the stored
 * mail by type, and the empty mail box pushes a sync without mail before it opens the dialog.
 */
#include "core/dialog/samples.h"
#include "core/services/context.h"
#include "net/push/receive_push.h"
#include "social/mail/mail_manager.h"
#include "social/mail/mail_screens.h"

namespace racer::social {
namespace {

// Opens nothing if there is no mail of this type.
void OpenFirst(std::int32_t type) {
  for (const LocalMailModel& mail : core::Context::Services<MailManager>().GetThisMails()) {
    if (mail.MailType != type) continue;
    core::Open<MailContentDialog>(MailContentDialogContext{{}, mail});
    return;
  }
}

RACER_SAMPLE(MailBoxDialog) { core::Open<MailBoxDialog>(); }
RACER_SAMPLE(MailBoxDialog, Empty) {
  net::ReceivePush("mail.sync", "{}");
  core::Open<MailBoxDialog>();
}
RACER_SAMPLE(MailContentDialog) { OpenFirst(LocalMailModel::RewardMail); }
RACER_SAMPLE(MailContentDialog, Text) { OpenFirst(LocalMailModel::TextMail); }

}  // namespace
}  // namespace racer::social
