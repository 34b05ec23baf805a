/*
 * Declares the mail dialogs by name and defines the context that carries the mail to show.
 */
#pragma once

#include "core/dialog/open.h"
#include "social/mail/local_mail_model.h"

namespace racer::social {

class MailBoxDialog;
class MailContentDialog;

struct MailContentDialogContext : core::DialogContext {
  LocalMailModel MailItemInfo;
};

}  // namespace racer::social
