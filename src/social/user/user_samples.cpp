/*
 * Registers a sample that opens the avatar selection dialog.
 */
#include "core/dialog/samples.h"
#include "social/user/avatar_select_dialog.h"

namespace racer::social {

RACER_SAMPLE(AvatarSelectDialog) { AvatarSelectDialog::ShowUserSetting(); }

}  // namespace racer::social
