/*
 * Registers a sample that opens the language dialog for the game's language.
 */
#include "core/dialog/samples.h"
#include "launch/settings/language_dialog.h"

namespace racer::launch {

RACER_SAMPLE(LanguageDialog) { LanguageDialog::ShowSettingDialog(); }

}  // namespace racer::launch
