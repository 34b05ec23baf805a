/*
 * Registers samples that open the matching dialogs and the PvE result dialog with made-up data,
 * without a race flow behind them. The waiting dialog needs the most preparation: a roster, a
 * selected athlete and, if the stage exists, that athlete's model.
 */
#include "core/dialog/open.h"
#include "core/dialog/samples.h"
#include "net/push/receive_push.h"
#include "net/push/ws_client_events.h"
#include "race/flow/match_dialogs.h"
#include "race/results/pve_result_dialog.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/sample_roster.h"
#include "roster/model/sub_scene_athlete.h"

namespace racer::race {

RACER_SAMPLE(WaitingMatchDialog) {
  roster::FillSampleRoster();
  roster::AthleteSelected::MainSelectAthletes = {roster::SampleAthlete};
  // Without a stage the dialog still opens, just with no athlete placed behind it.
  if (const auto stage = roster::SubSceneAthlete::Instance()) {
    core::SubSceneManager::Instance()->ActivateScene(*stage);
    stage->CreateAthlete(roster::SampleAthlete, {0, 0, 0},
                         roster::SubSceneAthlete::AnimalContentLocalPos, {});
  }
  core::Open<WaitingMatchDialog>(WaitingMatchContext{{}, {"race_tip_1"}, {}});
  // Feeds in a push as if the server had sent it, after the dialog has opened. It reports 4
  // athletes for a room of 8 and lists three of them.
  net::ReceivePush(net::WsClientEvents::PvPMatchPlayer, R"({
      "athleteCnt": 4, "roomTotalCnt": 8, "cancelState": 1, "athleteDisplayInfo": [
      {"userId": "200058", "name": "Rosalind", "modelId": 602, "power": 211000, "powerLv": 3},
      {"userId": "200025", "name": "김민준", "modelId": 202, "power": 198000, "powerLv": 2},
      {"userId": "200008", "name": "Chiara", "modelId": 1002, "power": 187000, "powerLv": 2}]})");
}

RACER_SAMPLE(StartNowMatchDialog) { core::Open<StartNowMatchDialog>(StartNowMatchContext()); }

// Passing true brings the clouds in at once, so this sample needs no sub scene camera or athlete.
RACER_SAMPLE(CloudMatchDialog) { core::Open<CloudMatchDialog>(CloudMatchContext{{}, true}); }

RACER_SAMPLE(PveResultDialog) { core::Open<PveResultDialog>(PveResultCtx()); }

}  // namespace racer::race
