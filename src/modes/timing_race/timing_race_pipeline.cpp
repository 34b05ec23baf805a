/*
 * Connects time trials to the shared race flow. It registers the mode under its competition type,
 * creates the match request with the events for time trials, and opens or closes the dialogs of
 * each step. Medal count and manager come from the TimingRaceManager service.
 */
#include "modes/timing_race/timing_race_pipeline.h"

#include "core/services/context.h"
#include "modes/activity_race/activity_match_req.h"
#include "modes/timing_race/timing_race_manager.h"
#include "modes/timing_race/timing_race_screens.h"
#include "net/push/ws_client_events.h"
#include "race/flow/race_results.h"
#include "race/results/pve_result_dialog.h"

namespace racer::modes {

using net::WsClientEvents;
using TimingRaceMatchReq = ActivityMatchReq<pb::TimingRaceReq>;

// The initialiser performs the registration, so no other code here has to call it. Nothing reads
// the variable, hence the attribute.
[[maybe_unused]] static const bool isKnown =
    race::RaceResults::RegisterMode<TimingRacePipeline, TimingRaceGameData>(
        net::CompetitionType::TimingRace, WsClientEvents::TimingRaceFinish);

std::unique_ptr<race::IMatchReq> TimingRacePipeline::CreateMatchReq() {
  return std::make_unique<TimingRaceMatchReq>(net::CompetitionType::TimingRace,
                                              WsClientEvents::TimingRaceMatch,
                                              WsClientEvents::TimingRaceMatchResult);
}

// The dialog receives the way onward as an action in its context.
void TimingRacePipeline::ShowFinishView() {
  core::OpenOnce<race::PveResultDialog>(race::PveResultCtx{{}, MakeContinueAction()});
}

// Closes by type, so it must name the same dialog that ShowFinishView opens.
void TimingRacePipeline::HideFinishView() { core::Close<race::PveResultDialog>(); }

// Passes on nullopt when the manager finds no data for the current race.
std::optional<int> TimingRacePipeline::GetClaimedMedals() const {
  return core::Context::Services<TimingRaceManager>().GetClaimCount();
}

const ActivityRaceManager& TimingRacePipeline::GetManager() const {
  return core::Context::Services<TimingRaceManager>();
}

void TimingRacePipeline::ShowMain(ActivityRaceCtx context) {
  core::OpenOnce<TimingRaceMainDialog>(std::move(context));
}

void TimingRacePipeline::ShowComplete(ActivityCompleteCtx context) {
  core::OpenOnce<TimingRaceCompleteDialog>(std::move(context));
}

}  // namespace racer::modes
