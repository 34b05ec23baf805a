/*
 * Shows a product's name and price, and hands over the chosen answer once the dialog has closed.
 */
#include "economy/payment/store_sheet_dialog.h"

#include "engine/text/text.h"
#include "engine/ui/pointer_events.h"

namespace racer::economy {

RACER_COMPONENT(StoreSheetDialog);

void StoreSheetDialog::Show() {
  Dialog::Show();
  nameText->SetText(dialogContext.Name);
  priceText->SetText(dialogContext.Price);
  // Remembered before input is forced on, so that OnClosed can put back the earlier state.
  wasInputOn = engine::IsInterfaceInputOn();
  engine::SetIsInterfaceInputOn(true);
}

void StoreSheetDialog::Answer(StoreAnswer value) {
  answer = value;
  Close();
}

void StoreSheetDialog::OnClosed() {
  engine::SetIsInterfaceInputOn(wasInputOn);
  if (dialogContext.OnAnswer) dialogContext.OnAnswer(answer);
}

}  // namespace racer::economy
