/*
 * Opens the trait dialog for two traits at different levels, through the usual ShowDialog.
 */
#include "athletes/traits/trait_tips_dialog.h"
#include "core/dialog/samples.h"

namespace racer::athletes {

RACER_SAMPLE(TraitTipsDialog, Common) { TraitTipsDialog::ShowDialog({426, 1}); }
RACER_SAMPLE(TraitTipsDialog, Legendary) { TraitTipsDialog::ShowDialog({1826, 4}); }

}  // namespace racer::athletes
