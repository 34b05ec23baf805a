/*
 * Takes a relay round from the match request to the finish board and on to the result. The board's
 * callback sets isBoardRead and asks for the result view, and DoResultViewShow then either returns
 * home or leaves the result to ActivityPipeline. That choice depends on IsRelayOver, which
 * compares the round numbers in the game data with the manager's relay.
 */
#include "modes/relay_race/relay_race_pipeline.h"

#include "core/services/context.h"
#include "modes/activity_race/activity_match_req.h"
#include "modes/relay_race/relay_race_manager.h"
#include "modes/relay_race/relay_race_screens.h"
#include "net/push/ws_client_events.h"
#include "race/flow/race_results.h"

namespace racer::modes {

using net::WsClientEvents;
using RelayRaceMatchReq = ActivityMatchReq<pb::RelayRaceReq>;

namespace {

[[maybe_unused]] const bool isKnown =
    race::RaceResults::RegisterMode<RelayRacePipeline, RelayRaceGameData>(
        net::CompetitionType::RelayRace, WsClientEvents::RelayRaceFinish);

// A missing relay stays null through the cast, so callers must check the result.
std::shared_ptr<const RelayRaceData> FindRelay(std::int32_t activityId) {
  return std::static_pointer_cast<const RelayRaceData>(
      core::Context::Services<RelayRaceManager>().GetRaceData(activityId));
}

}  // namespace

std::unique_ptr<race::IMatchReq> RelayRacePipeline::CreateMatchReq() {
  return std::make_unique<RelayRaceMatchReq>(net::CompetitionType::RelayRace,
                                             WsClientEvents::RelayRaceMatch,
                                             WsClientEvents::RelayRaceMatchResult);
}

void RelayRacePipeline::ShowFinishView() {
  // The pipeline may be gone when the board calls back, hence the Ref. The flag is set first
  // because DoResultViewShow reads it.
  const auto goOn = [self = engine::Ref(this)] {
    if (!self) return;
    self->isBoardRead = true;
    self->ShowResultView();
  };
  core::OpenOnce<RelayRaceResultDialog>(RelayRaceResultCtx{{}, goOn});
}

void RelayRacePipeline::HideFinishView() { core::Close<RelayRaceResultDialog>(); }

void RelayRacePipeline::DoResultViewShow() {
  isBoardRead && !IsRelayOver() ? QuitToHome() : ActivityPipeline::DoResultViewShow();
}

// Whether this round ends the relay. Also checks the server's state, because the server may have
// counted another round since this round began.
bool RelayRacePipeline::IsRelayOver() const {
  const auto data = race::GameDataUtil::ToData<RelayRaceGameData>(GameData);
  if (!data) return false;
  const auto relay = FindRelay(data->ActivityId);
  // If the round began at 2 and the server now reports 0, it was counted and the relay has ended.
  // A first round that is still at 0 on both sides was not counted.
  const bool isCounted = relay && relay->RaceRound != data->RaceRound;
  return data->FinalRound || (isCounted && !relay->IsUnderWay());
}

const ActivityRaceManager& RelayRacePipeline::GetManager() const {
  return core::Context::Services<RelayRaceManager>();
}

void RelayRacePipeline::ShowMain(ActivityRaceCtx context) {
  core::OpenOnce<RelayRaceMainDialog>(std::move(context));
}

void RelayRacePipeline::ShowComplete(ActivityCompleteCtx context) {
  core::OpenOnce<RelayRaceCompleteDialog>(std::move(context));
}

}  // namespace racer::modes
