/*
 * Drives the first race from match request to result. NoviceMatchReq reports the start and then
 * asks the server for a match. While the pipeline is between Init and Dispose, an athlete reaching
 * the finish opens the finish view, whose callback moves on to the result view. That view takes
 * its room and finish result from the shared GameData, and ReadResult builds such a finish result
 * from the server's message.
 */
#include "modes/novice/novice_pipeline.h"

#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "modes/novice/novice_complete_dialog.h"
#include "modes/pvp/pvp_screens.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "race/flow/race_results.h"
#include "race/results/running_camp_manager.h"

namespace racer::modes {

using engine::Bind;
using net::WsClientEvents;

// Registration is a side effect of initialising this constant, whose value is not read.
[[maybe_unused]] static const bool isKnown =
    race::RaceResults::RegisterMode<NovicePipeline, race::GameData>(net::CompetitionType::Novice,
                                                                    WsClientEvents::NoviceFinish);

NoviceMatchReq::NoviceMatchReq()
    : MatchReq(WsClientEvents::NoviceMatch, WsClientEvents::NoviceMatchResult) {}

void NoviceMatchReq::StartMatch() {
  race::GameReport::BattleReport(race::GameReportEvents::MatchStart, net::CompetitionType::Novice);
  Ask();
}

void NovicePipeline::Init(std::shared_ptr<race::GameData> gameData) {
  GamePipeline::Init(std::move(gameData));
  core::Bus().Subscribe(Bind<&NovicePipeline::OnAthleteReachFinish>(this));
}

void NovicePipeline::Dispose() {
  GamePipeline::Dispose();
  // Names the same method and object as in Init, so that this subscription is the one removed.
  core::Bus().Unsubscribe(Bind<&NovicePipeline::OnAthleteReachFinish>(this));
}

std::unique_ptr<race::IMatchReq> NovicePipeline::CreateMatchReq() {
  return std::make_unique<NoviceMatchReq>();
}

std::shared_ptr<race::FinishResult> NovicePipeline::ReadResult(
    const pb::CommonPveFinishResp& message) {
  auto result = std::make_shared<race::FinishResult>();
  race::FinishResultUtil::Parse(*result, message);
  return result;
}

void NovicePipeline::ShowFinishView() {
  core::OpenOnce<PvpResultDialog>(PvpResultCtx{{}, [self = engine::Ref(this)] {
                                                 // Tests the reference first, so a late callback does
                                                 // nothing once the pipeline is gone.
                                                 if (self) self->ShowResultView();
                                               }});
}

void NovicePipeline::HideFinishView() { core::Close<PvpResultDialog>(); }

void NovicePipeline::DoResultViewShow() {
  core::OpenOnce<NoviceCompleteDialog>(
      NoviceCompleteCtx{{}, GameData->RoomDetail, GameData->FinishResult});
  // Null if no camp is running; the dialog then appears without the podium animals.
  if (auto* const podium = race::RunningCampManager::InsRunning())
    podium->ShowTopThreeAndOtherAnimal();
}

}  // namespace racer::modes
