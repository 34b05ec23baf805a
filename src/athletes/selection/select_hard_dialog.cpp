#include "athletes/selection/select_hard_dialog.h"

#include "athletes/roster/athlete_utils.h"
#include "economy/shop/shop_ex_banner.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "progression/unlock/unlock_check.h"

namespace racer::athletes {

RACER_COMPONENT(SelectHardDialog);

void SelectHardDialog::Show() {
  Dialog::Show();
  ScoreIcon->SetIcon(AthleteUtils::GetPowerLvIcon(dialogContext.PowerLv));
  powerText->SetText(std::to_string(dialogContext.Power));
  goldWhistle->SetActive(progression::UnlockCheck::ModelUnlock(net::ModuleType::OutBattleItem));
}

void SelectHardDialog::OnShowComplete() {
  exBanner->SetUp([this] { Close(); });
}

void SelectHardDialog::TrainGuide() { Close(); }

void SelectHardDialog::UseGoldWhistle() { Close(); }

void SelectHardDialog::OnClick() {
  const auto confirm = dialogContext.Confirm;
  Close();
  if (confirm) confirm();
}

}  // namespace racer::athletes
