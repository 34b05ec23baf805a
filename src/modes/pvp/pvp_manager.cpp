#include "modes/pvp/pvp_manager.h"

#include "athletes/roster/athlete.h"
#include "core/dialog/tips_dialog.h"
#include "core/services/player_services.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/res_anim_handler.h"
#include "engine/data/localisation.h"
#include "modes/pvp/pvp_pipeline.h"
#include "modes/pvp/stage_handler.h"
#include "net/copy/transfer.h"
#include "net/push/map_entries.h"
#include "net/push/push_msg_controller.h"
#include "progression/career_road/career_road_dialog.h"
#include "race/flow/game_flow_manager.h"

namespace racer::modes {

using core::ResType;
using core::RewardData;
using engine::Bind;
using net::PushMsgController;
using net::WsClientEvents;

namespace {

// What the race button at home does.
void EnterRace() {
  const auto pvp = core::Context::Services<PvPManager>();
  if (pvp && pvp->GetTicket()) {
    pvp->UseTicket();
  } else {
    core::TipsDialog::ShowDialog(engine::Localise("label_coming_soon"));
  }
}
[[maybe_unused]] const auto raceButton = race::GameFlowManager::EnterRace = &EnterRace;

[[maybe_unused]] const bool isKnown = net::Transfer::Know<PvPFinishResult>();

bool IsProgressReward(const RewardData& change) {
  const ResType type = change.GetResType();
  return (type == ResType::Star || type == ResType::Trophy) && change.ItemCnt > 0;
}

}  // namespace

RACER_PLAYER_SERVICE(PvPManager);

void PvPMsgHandler::AddListener() {
  auto& pushes = PushMsgController::Instance();
  const auto forward = [&](std::string_view event, auto& listeners) {
    pushes.AddHandler(event,
                      Bind<&std::remove_reference_t<decltype(listeners)>::Raise>(&listeners));
  };
  pushes.AddHandler(WsClientEvents::PvPInfoSync, Bind<&PvPManager::SyncPvpData>(&Mgr));
  pushes.AddHandler(WsClientEvents::PvpMapScenesSync, Bind<&PvPManager::SyncTicket>(&Mgr));
  pushes.AddHandler(WsClientEvents::PvPFinish, Bind<&PvPManager::BattleFinish>(&Mgr));
  pushes.AddHandler(WsClientEvents::PvpRestore, Bind<&PvPManager::GameRestore>(&Mgr));
  forward(WsClientEvents::PvPRankSync, Mgr.Listener.PvpRank);
  forward(WsClientEvents::StageRankSync, Mgr.Listener.PvpStageRank);
  forward(WsClientEvents::GroupRankSync, Mgr.Listener.GroupRank);
  pushes.AddHandler(WsClientEvents::BestRecordSync, Bind<&PvPManager::BestRecordSync>(&Mgr));
  pushes.AddHandler(WsClientEvents::BestRecordChange, Bind<&PvPManager::BestRecordChange>(&Mgr));
  pushes.AddHandler(WsClientEvents::PvpLeagueSync, Bind<&PvpLeague::SyncLeague>(&Mgr.League));
  pushes.AddHandler(WsClientEvents::PvpLeagueRankSync,
                    Bind<&PvpLeague::SyncLeagueRank>(&Mgr.League));
  pushes.ChangeHandler.RegisterItemChange(net::ItemChangeType::PvpLeagueType,
                                          Bind<&PvpLeague::RewardClaimResp>(&Mgr.League));
}

void PvPMsgHandler::RemoveListener() {
  auto& pushes = PushMsgController::Instance();
  for (const auto event :
       {WsClientEvents::PvPInfoSync, WsClientEvents::PvpMapScenesSync, WsClientEvents::PvPFinish,
        WsClientEvents::PvpRestore, WsClientEvents::PvPRankSync, WsClientEvents::StageRankSync,
        WsClientEvents::GroupRankSync, WsClientEvents::BestRecordSync,
        WsClientEvents::BestRecordChange, WsClientEvents::PvpLeagueSync,
        WsClientEvents::PvpLeagueRankSync}) {
    pushes.RemoveHandle(event);
  }
  pushes.ChangeHandler.UnRegisterItemChange(net::ItemChangeType::PvpLeagueType);
}

void PvPManager::SyncPvpData(const pb::SyncPvpResp& message) {
  MaxTrophy = message.seasonmaxtrophy();
  const RewardData trophies{static_cast<std::int32_t>(ResType::Trophy), message.trophy()};
  core::Context::Services<economy::CurrencyManager>()->SyncData(trophies, true);
  Listener.DataUpdate.Raise();
}

void PvPManager::SyncTicket(const pb::PvpMapScenesResp& message) {
  ticketList.clear();
  for (const auto& offer : message.matchinfo()) {
    ticketList.push_back(GameTicketUtil::ToGameTicket(offer));
  }
}

void PvPManager::GameRestore(const pb::MatchResultResp& message) {
  race::GameFlowManager::Instance().Restore.Register(
      std::make_shared<PvpRestorePipeline>(race::RoomDetailUtil::ToDetail(message)));
}

void PvPManager::BattleFinish(const pb::PvpFinishResp& message) {
  auto result = std::make_shared<PvPFinishResult>();
  race::FinishResultUtil::Parse(*result, message.pvpfinish());
  result->BattleStatistical = message.battlestatistical();
  lastChanges = result->Changes;
  race::GameFlowManager::Instance().ReceiveFinishResult(std::move(result));
}

void PvPManager::BestRecordSync(const pb::BestRecordSync& message) {
  for (const auto& [scene, entry] : net::UniqueEntries(message.bestrecordmap())) {
    PvpBestRecord[scene] = entry->value();
  }
}

void PvPManager::BestRecordChange(const pb::BestRecord& message) {
  PvpBestRecord[message.id()] = message;
}

void PvPManager::UseTicket() {
  athletes::AthleteSelected::MainSelectAthletes = {
      core::Context::Services<athletes::Athlete>()->MainAthleteId};
  StartGameReq(ticketList.at(0), {});
}

void PvPManager::StartGameReq(const GameTicket& ticket, std::vector<RewardData> selectItems) {
  auto data = std::make_shared<PvpGameData>();
  data->Ticket = ticket;
  data->MatchType = race::MatchType::CloudMatch;
  data->MatchTips = ticket.Tips;
  data->SelectItems = std::move(selectItems);
  auto& flow = race::GameFlowManager::Instance();
  flow.Init(std::make_shared<PvpPipeline>(), std::move(data));
  flow.GameStart();
}

void PvPManager::ShowChange() {
  const std::vector<RewardData> changes = std::exchange(lastChanges, {});
  if (changes.empty()) return;
  const auto trophies = std::find_if(changes.begin(), changes.end(), [](const RewardData& change) {
    return change.GetResType() == ResType::Trophy;
  });
  const std::int32_t now = StageHandler::Trophy();
  const std::int32_t before = trophies == changes.end() ? 0 : now - trophies->ItemCnt;
  const bool isNewStage =
      before < now && StageHandler::CalStage(before) != StageHandler::CalStage(now);
  if (isNewStage && progression::CareerRoadDialog::ShowDialog) {
    progression::CareerRoadDialogContext context{{}, before, 0.5f, {}};
    std::copy_if(changes.begin(), changes.end(), std::back_inserter(context.GrowthAnimRewards),
                 IsProgressReward);
    progression::CareerRoadDialog::ShowDialog(std::move(context));
  } else {
    economy::ResAnimHandler::ShowAnim(changes, pb::ResourceAnimationNone);
  }
}

}  // namespace racer::modes
