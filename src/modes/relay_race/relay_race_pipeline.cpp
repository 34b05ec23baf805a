#include "modes/relay_race/relay_race_pipeline.h"

#include "core/services/context.h"
#include "modes/activity_race/activity_match_req.h"
#include "modes/relay_race/relay_race_manager.h"
#include "modes/relay_race/relay_race_screens.h"
#include "net/push/ws_client_events.h"

namespace racer::modes {

using net::WsClientEvents;
using RelayRaceMatchReq = ActivityMatchReq<pb::RelayRaceReq>;

namespace {

std::shared_ptr<const RelayRaceData> FindRelay(std::int32_t activityId) {
  return std::static_pointer_cast<const RelayRaceData>(
      core::Context::Services<RelayRaceManager>().GetRaceData(activityId));
}

}  // namespace

void RelayRacePipeline::Init(std::shared_ptr<race::GameData> gameData) {
  ActivityPipeline::Init(std::move(gameData));
  routes.On(WsClientEvents::RelayRaceFinish,
            engine::Bind<&RelayRacePipeline::BattleFinish<pb::RelayRaceFinishResp>>(this));
}

std::unique_ptr<race::IMatchReq> RelayRacePipeline::CreateMatchReq() {
  return std::make_unique<RelayRaceMatchReq>(net::CompetitionType::RelayRace,
                                             WsClientEvents::RelayRaceMatch,
                                             WsClientEvents::RelayRaceMatchResult);
}

void RelayRacePipeline::ShowFinishView() {
  core::OpenOnce<RelayRaceResultDialog>(RelayRaceResultCtx{{}, GoOn()});
}

void RelayRacePipeline::HideFinishView() { core::Close<RelayRaceResultDialog>(); }

void RelayRacePipeline::DoResultViewShow() {
  IsRelayOver() ? ActivityPipeline::DoResultViewShow() : QuitToHome();
}

// Another round may have been counted since this one was begun. Each that is counted brings a new
// ticket.
bool RelayRacePipeline::IsRelayOver() const {
  const auto data = race::GameDataUtil::ToData<RelayRaceGameData>(GameData);
  if (!data) return false;
  const auto relay = FindRelay(data->ActivityId);
  const bool isCounted = relay && relay->GameTicket.MatchToken != data->Ticket.MatchToken;
  return isCounted ? !relay->IsUnderWay() : data->FinalRound;
}

void RelayRacePipeline::ShowMain(ActivityRaceCtx context) {
  core::OpenOnce<RelayRaceMainDialog>(std::move(context));
}

void RelayRacePipeline::ShowComplete(ActivityCompleteCtx context) {
  core::OpenOnce<RelayRaceCompleteDialog>(std::move(context));
}

}  // namespace racer::modes
