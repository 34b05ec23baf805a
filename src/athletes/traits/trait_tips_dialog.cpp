#include "athletes/traits/trait_tips_dialog.h"

#include "athletes/traits/trait_view.h"

namespace racer::athletes {

RACER_COMPONENT(TraitTipsDialog);

void TraitTipsDialog::ShowDialog(std::int32_t traitType) {
  if (traitType != 0) core::Open<TraitTipsDialog>(TraitTipsDialogCtx{{}, traitType});
}

void TraitTipsDialog::Show() {
  Dialog::Show();
  traitTipsPanel->SetTrait(dialogContext.TraitType);
}

}  // namespace racer::athletes
