/*
 * Opens the three training dialogs with made-up data, so that each can be seen without a server.
 * The helpers fill the sample roster first, because the contexts refer to SampleAthlete only by
 * id, and then build a context and open the dialog with it. No callbacks are set, so confirming or
 * closing a sample leads to nothing further.
 */
#include "athletes/training/training_screens.h"
#include "core/dialog/samples.h"
#include "core/services/context.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/sample_roster.h"

namespace racer::athletes {

using roster::FillSampleRoster;
using roster::SampleAthlete;

namespace {

void OpenQuestion(int rate, bool isSure) {
  FillSampleRoster();
  UpgradeTipCtx question;
  question.AthleteId = SampleAthlete;
  question.Ratio = rate;
  question.InHighRate = isSure;
  // A sure attempt has a refund count of 0, which makes the question hide its refund; otherwise 36
  // of item 101 are offered.
  question.Compensation = {101, isSure ? 0 : 36};
  question.PartnerCount = isSure ? 1 : 10;
  core::Open<AthleteUpgradeTipDialog>(std::move(question));
}

void OpenResult(bool isSuccess) {
  FillSampleRoster();
  AthleteUpgradeResCtx result;
  result.AthleteId = SampleAthlete;
  result.Resp.set_upgradestarres(isSuccess);
  const auto set = [](pb::UpgradeStarChange& state, int power, int powerLv, int star) {
    state.set_power(power);
    state.set_powerlv(powerLv);
    state.set_star(star);
  };
  set(*result.Resp.mutable_oldinfo(), 186'800, 3, 3);
  set(*result.Resp.mutable_newinfo(), isSuccess ? 196'100 : 186'800, isSuccess ? 4 : 3,
      isSuccess ? 4 : 3);
  core::Open<AthleteUpgradeResDialog>(std::move(result));
}

// Needs a filled roster, which the callers provide.
void OpenTraining() {
  AthUpgradeCtx context;
  context.ShowId = SampleAthlete;
  context.CameraPos = {-0.5f, 2, 21};
  context.CameraRotation = {8.9f, 180, 0};
  core::Open<AthleteUpgradeDialog>(std::move(context));
}

}  // namespace

RACER_SAMPLE(AthleteUpgradeDialog) {
  FillSampleRoster();
  OpenTraining();
}
RACER_SAMPLE(AthleteUpgradeDialog, Alone) {
  FillSampleRoster();
  // A reference, so that the edits below change the service's own roster.
  auto& team = core::Context::Services<roster::Athlete>().AthleteInfoDict;
  // Copied before the clear, because a reference into the map would dangle after it.
  const auto athlete = team.at(SampleAthlete);
  team.clear();
  team[SampleAthlete] = athlete;
  OpenTraining();
}
RACER_SAMPLE(AthleteUpgradeTipDialog) { OpenQuestion(72, false); }
RACER_SAMPLE(AthleteUpgradeTipDialog, Sure) { OpenQuestion(100, true); }
RACER_OPENING_TIME(AthleteUpgradeResDialog, 6);
RACER_SAMPLE(AthleteUpgradeResDialog) { OpenResult(true); }
RACER_SAMPLE(AthleteUpgradeResDialog, Failure) { OpenResult(false); }

}  // namespace racer::athletes
