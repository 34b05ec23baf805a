/*
 * Passes the context's group to the panel and to the guard, whose callback closes the dialog.
 */
#include "social/team/group_application_dialog.h"

namespace racer::social {

RACER_COMPONENT(GroupApplicationDialog);

void GroupApplicationDialog::Show() {
  Dialog::Show();
  panel->Init(dialogContext.GroupId);
  membershipGuard.Begin(dialogContext.GroupId, [this] { Close(); });
}

}  // namespace racer::social
