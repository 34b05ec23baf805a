#include "core/dialog/samples.h"
#include "launch/settings/avatar_select_dialog.h"
#include "launch/settings/language_dialog.h"

namespace racer::launch {

RACER_SAMPLE(LanguageDialog) { LanguageDialog::ShowSettingDialog(); }

RACER_SAMPLE(AvatarSelectDialog) { AvatarSelectDialog::ShowUserSetting(); }

}  // namespace racer::launch
