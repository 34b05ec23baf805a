/*
 * Leads an arena race from the start request to the result screens. ArenaMatchReq builds the
 * request from the ArenaGameData that ArenaManager::GameStartReq filled, and ReadResult turns the
 * server's final message into an ArenaFinishResult. EventAthleteReachFinish opens the finish view,
 * whose callback continues to the result view. DoResultViewShow then presents the stored result.
 */
#include "modes/arena/arena_pipeline.h"

#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "modes/arena/arena_screens.h"
#include "net/copy/transfer.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "race/flow/game_report.h"
#include "race/flow/race_results.h"
#include "race/results/running_camp_manager.h"
#include "ui/items/reward_data_ext.h"

namespace racer::modes {

using engine::Bind;
using net::WsClientEvents;

namespace {

// Registers the mode during static initialisation; the value itself is not needed. The result type
// comes first, and the mode is registered only if that succeeded.
[[maybe_unused]] const bool isKnown =
    net::Transfer::Register<ArenaFinishResult>() &&
    race::RaceResults::RegisterMode<ArenaPipeline, ArenaGameData>(net::CompetitionType::Arena,
                                                                  WsClientEvents::ArenaFinishResp);

// Gives null if there is no result yet or if it belongs to another mode.
std::shared_ptr<const ArenaFinishResult> GetResult(const std::shared_ptr<race::GameData>& data) {
  return std::dynamic_pointer_cast<const ArenaFinishResult>(data->FinishResult);
}

}  // namespace

ArenaMatchReq::ArenaMatchReq()
    : MatchReq(WsClientEvents::ArenaBattleStart, WsClientEvents::ArenaRoomResult) {}

void ArenaMatchReq::StartMatch() {
  const auto data = race::GameDataUtil::ToData<ArenaGameData>(GetGameData());
  // Without arena data there is no opponent to name, so nothing is sent.
  if (!data) return;
  pb::ArenaBattleStartReq request;
  request.set_userid(data->OpponentId);
  request.mutable_athleteids()->Add(data->BattleAthlete.begin(), data->BattleAthlete.end());
  ui::RewardDataExt::ToReward(data->SelectItems, *request.mutable_selectitems());
  race::GameReport::BattleReport(race::GameReportEvents::MatchStart, net::CompetitionType::Arena);
  Ask(request);
}

void ArenaPipeline::Init(std::shared_ptr<race::GameData> gameData) {
  GamePipeline::Init(std::move(gameData));
  core::Bus().Subscribe(Bind<&ArenaPipeline::OnAthleteReachFinish>(this));
}

void ArenaPipeline::Dispose() {
  GamePipeline::Dispose();
  // Has to match the subscription in Init. The handler is bound to this object, and an event after
  // its destruction would call into freed memory.
  core::Bus().Unsubscribe(Bind<&ArenaPipeline::OnAthleteReachFinish>(this));
}

std::unique_ptr<race::IMatchReq> ArenaPipeline::CreateMatchReq() {
  return std::make_unique<ArenaMatchReq>();
}

void ArenaPipeline::ShowModeScreen() { core::OpenOnce<ArenaRankDialog>(); }

// Static, because it works from the message alone. It has to create an ArenaFinishResult, since
// GetResult casts to that type.
std::shared_ptr<race::FinishResult> ArenaPipeline::ReadResult(const pb::ArenaFinishResp& message) {
  auto result = std::make_shared<ArenaFinishResult>();
  race::FinishResultUtil::Parse(*result, message.pvpfinish());
  result->ScoreChange = message.scorechange();
  result->BeforeScore = message.beforescore();
  result->AfterScore = message.afterscore();
  // Any state other than 1 counts as not won.
  result->IsWin = message.winstate() == 1;
  result->BattleAthlete = {message.athleteids().begin(), message.athleteids().end()};
  result->StreakWinCnt = message.streakwincnt();
  return result;
}

void ArenaPipeline::ShowFinishView() {
  // The dialog may outlive the pipeline, so its callback holds an engine::Ref and checks it before
  // the call.
  core::OpenOnce<ArenaResultDialog>(ArenaResultCtx{{}, [self = engine::Ref(this)] {
                                                     if (self) self->ShowResultView();
                                                   }});
}

void ArenaPipeline::HideFinishView() { core::Close<ArenaResultDialog>(); }

void ArenaPipeline::DoResultViewShow() {
  const auto result = GetResult(GameData);
  core::OpenOnce<ArenaCompleteDialog>(ArenaCompleteCtx{{}, GameData->RoomDetail, result});
  // The podium is optional, and the results dialog opens without it.
  if (auto* podium = race::RunningCampManager::InsRunning()) podium->ShowPlayerThree(result->IsWin);
}

}  // namespace racer::modes
