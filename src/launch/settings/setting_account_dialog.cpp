#include "launch/settings/setting_account_dialog.h"

#include "core/audio/audio_controller.h"

namespace racer::launch {

RACER_COMPONENT(SettingAccountDialog);

void SettingAccountDialog::Show() {
  Dialog::Show();
  accountPanel->Setup({});
  accountPanel->UpdateView();
}

void SettingAccountDialog::BackBtnClick() {
  core::AudioController::PlayShotWithLoad(core::AudioConstant::SfxBack);
  Close();
}

}  // namespace racer::launch
