/*
 * Shows the base dialog first and then its clanRecPanel.
 */
#include "social/clan/clan_search_dialog.h"

namespace racer::social {

RACER_COMPONENT(ClanSearchDialog);

void ClanSearchDialog::Show() {
  Dialog::Show();
  clanRecPanel->Show();
}

}  // namespace racer::social
