/*
 * Passes one clan ID to the application panel and to a guard that can close the dialog.
 */
#include "social/clan/clan_application_dialog.h"

namespace racer::social {

RACER_COMPONENT(ClanApplicationDialog);

void ClanApplicationDialog::Show() {
  Dialog::Show();
  panel->Init(dialogContext.ClanId);
  membershipGuard.Begin(dialogContext.ClanId, [this] { Close(); });
}

}  // namespace racer::social
