/*
 * Fills the question asked before an attempt: the athlete now and with one more star, the chance,
 * the number of partners and the refund. Confirming closes the dialog and then runs OnConfirm.
 */
#include "athletes/training/athlete_upgrade_tip_dialog.h"

#include "athletes/widgets/select_athlete_item.h"
#include "core/services/context.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/athlete_utils.h"
#include "ui/items/res_display_handler.h"

namespace racer::athletes {

RACER_COMPONENT(AthleteUpgradeTipDialog);

void AthleteUpgradeTipDialog::Show() {
  Dialog::Show();
  const auto entry = std::make_shared<SelectAthleteControl>(dialogContext.AthleteId, false, false);
  // Gives each item the same entry, so the second shows today's values until ShowChange below
  // replaces them.
  for (const auto& item : athleteItems) item->Setup(entry);
  if (const auto athlete =
          core::Context::Services<roster::Athlete>().Find(dialogContext.AthleteId)) {
    std::int32_t power = athlete->BasicInfo.CombatPower;
    const net::AthleteStarCfg* star = roster::AthleteUtils::GetStarCfg(athlete->BasicInfo.Star);
    if (star) {
      // Adds up the gains listed for the current star. Without a config entry the power stays as
      // it is, though the star still goes up by one.
      for (const auto& [stat, gain] : star->UpStarChangeStats) power += gain;
    }
    athleteItems.at(1)->ShowChange(power, athlete->BasicInfo.Star + 1);
  }
  waring->SetActive(!dialogContext.InHighRate);
  ratio->SetText(fmt::format("{}%", dialogContext.Ratio));
  ratio->SetColor(ratioColor.at(dialogContext.InHighRate ? 1 : 0));
  partnerCount->SetText(std::to_string(dialogContext.PartnerCount));
  const core::RewardData& back = dialogContext.Compensation;
  returnObj->SetActive(back.ItemCnt > 0);
  returnIcon->SetIcon(ui::ResDisplayHandler::IconAddress(back.ItemId));
  returnCount->SetText(std::to_string(back.ItemCnt));
}

void AthleteUpgradeTipDialog::OnContinue() {
  // Copied first, because closing may take the context with it.
  const auto onConfirm = dialogContext.OnConfirm;
  BackBtnClick();
  if (onConfirm) onConfirm();
}

}  // namespace racer::athletes
