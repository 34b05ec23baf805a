/*
 * Sets up the embedded account panel and refreshes it on each Show.
 */
#include "launch/settings/setting_account_dialog.h"

namespace racer::launch {

RACER_COMPONENT(SettingAccountDialog);

void SettingAccountDialog::Show() {
  Dialog::Show();
  accountPanel->Setup({});
  accountPanel->UpdateView();
}

}  // namespace racer::launch
