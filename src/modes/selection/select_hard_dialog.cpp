/*
 * Fills the warning about stronger rivals from its context and turns each button into a way on.
 * TrainGuide and UseGoldWhistle open a pointer at the matching button and close the dialog, while
 * OnClick closes it and runs the caller's Confirm.
 */
#include "modes/selection/select_hard_dialog.h"

#include "economy/shop/shop_ex_banner.h"
#include "engine/data/localisation.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "progression/guide/guide_util.h"
#include "progression/unlock/unlock_check.h"
#include "roster/athletes/athlete_utils.h"

namespace racer::modes {

using net::GuidePipelineType;

RACER_COMPONENT(SelectHardDialog);

namespace {

// Points at the button that the given step of the guide points at.
void PointAt(GuidePipelineType guide, int step) {
  progression::CommonGuideDialogContext context;
  context.BgTransparent = context.ClickAnyClose = true;
  progression::GuideUtil::ShowGuideDialog(progression::CommonGuideClick::GetClick(guide, step),
                                          std::move(context));
}

}  // namespace

void SelectHardDialog::Show() {
  Dialog::Show();
  ScoreIcon->SetIcon(roster::AthleteUtils::GetPowerLvIcon(dialogContext.PowerLv));
  powerText->SetText(std::to_string(dialogContext.Power));
  const std::string& stronger = dialogContext.Stronger;
  // Without the name of a stronger athlete, the text speaks only of low power.
  question->SetText(stronger.empty() ? engine::Localise("ui_low_power")
                                     : engine::Localise("ui_somebody_stronger", stronger));
  // The whistle is suggested only once its module is unlocked, as on the selection panels.
  goldWhistle->SetActive(progression::UnlockCheck::ModelUnlock(net::ModuleType::OutBattleItem));
}

void SelectHardDialog::OnShowComplete() {
  exBanner->SetUp([this] { Close(); });
}

void SelectHardDialog::TrainGuide() {
  // Step 4 is the Training step in AthleteSelectPanelGuide::TriggerGuide.
  PointAt(GuidePipelineType::PvpMatch, 4);
  Close();
}

void SelectHardDialog::UseGoldWhistle() {
  PointAt(GuidePipelineType::ItemGoldWhistle, 1);
  Close();
}

void SelectHardDialog::OnClick() {
  // Copied first, so that the call after Close() doesn't depend on the dialog's context. Confirm
  // may be empty.
  const auto confirm = dialogContext.Confirm;
  Close();
  if (confirm) confirm();
}

}  // namespace racer::modes
