/*
 * Opens dialogs with sample contexts, so that each one can be seen without going through the
 * feature that asks for it.
 */
#include "athletes/roster/athlete.h"
#include "core/dialog/samples.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "home/dialogs/dialogs_screens.h"

namespace racer::home {

RACER_SAMPLE(AthleteRenameDialog) {
  // The roster must not be empty, because the key of its first entry is read without a check.
  const auto& roster = core::Context::Services<athletes::Athlete>().AthleteInfoDict;
  core::Open<AthleteRenameDialog>(AthleteRenameDialogContext{{}, roster.begin()->first});
}

RACER_SAMPLE(BuyConfirmDialog) {
  core::Open<BuyConfirmDialog>(BuyConfirmDialogContext{
      {}, engine::Localise("ui_create_clan"), {{901, 20}, {201, 90'000}}, {}});
}

RACER_SAMPLE(PrivacyPolicyDialog) { core::Open<PrivacyPolicyDialog>(PrivacyPolicyDialogCtx()); }

}  // namespace racer::home
