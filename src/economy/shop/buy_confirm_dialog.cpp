/*
 * Fills the purchase confirmation from its context and runs the caller's action on confirmation.
 */
#include "economy/shop/buy_confirm_dialog.h"

#include "economy/resources/resource_cost_tips.h"
#include "engine/text/text.h"
#include "ui/widgets/animated_button.h"

namespace racer::economy {

RACER_COMPONENT(BuyConfirmDialog);

void BuyConfirmDialog::Show() {
  Dialog::Show();
  ui::AnimatedButton::IgnoreEarlyTaps();
  tipText->SetText(dialogContext.TipText);
  resourceCostTips->Setup(dialogContext.CostList);
}

void BuyConfirmDialog::ConfirmButtonClick() {
  // Runs before Close, while the context that holds the action is still in place.
  if (dialogContext.ConfirmAction) dialogContext.ConfirmAction();
  Close();
}

}  // namespace racer::economy
