/*
 * Opens the trait dialog and passes its trait and level on to the panel that draws them.
 */
#include "athletes/traits/trait_tips_dialog.h"

#include "athletes/traits/trait_view.h"

namespace racer::athletes {

RACER_COMPONENT(TraitTipsDialog);

void TraitTipsDialog::ShowDialog(std::pair<std::int32_t, std::int32_t> traitAndLevel) {
  // The empty braces initialize the DialogContext base.
  if (traitAndLevel.first != 0) core::Open<TraitTipsDialog>(TraitTipsDialogCtx{{}, traitAndLevel});
}

void TraitTipsDialog::Show() {
  Dialog::Show();
  traitTipsPanel->SetTrait(dialogContext.TraitAndLevel);
}

}  // namespace racer::athletes
