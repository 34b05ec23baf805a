/*
 * Keeps the trophy-race state that the server sends and carries it to the views. AddListener
 * connects the server messages: SyncPvpData and SyncTicket store the new values before they raise
 * their event, while ranking pages go straight to the listeners and are not stored here. Around a
 * race, StartGameReq notes the trophies held, OnRaceResult keeps the changes, and ShowChange
 * compares the two and clears both. The first entry of the ticket list is the race on offer.
 */
#include "modes/pvp/pvp_manager.h"

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "core/settings/player_prefs.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/res_anim_handler.h"
#include "engine/data/localisation.h"
#include "modes/pvp/pvp_pipeline.h"
#include "modes/pvp/pvp_screens.h"
#include "modes/selection/open_preparation.h"
#include "net/push/map_entries.h"
#include "net/push/push_msg_controller.h"
#include "net/push/ws_client_events.h"
#include "progression/career_road/career_road_screens.h"
#include "progression/stages/stage_handler.h"
#include "progression/unlock/unlock_check.h"
#include "race/flow/race_results.h"

namespace racer::modes {

using core::ResType;
using core::RewardData;
using engine::Bind;
using net::WsClientEvents;
using progression::StageHandler;

namespace {

// The player's trophies before the last race, until the lobby has shown the change.
constexpr core::PlayerKey TrophiesBefore{"trophies_before_race"};

// Counts as 0 while there is no PvPManager to ask.
std::int32_t GetMaxTrophy() {
  const auto* const races = core::Context::FindService<PvPManager>();
  return races ? races->MaxTrophy : 0;
}

// The constant exists for its initialiser, which registers the progress source during static
// initialisation, without a call from PvPManager.
[[maybe_unused]] const bool isRegistered =
    progression::ConditionUtil::RegisterProgress(net::ConditionType::MaxTrophy, &GetMaxTrophy);

// Zero and negative changes do not count, so a loss never appears among the growth rewards.
bool IsProgressReward(const RewardData& change) {
  const ResType type = change.GetResType();
  return (type == ResType::Star || type == ResType::Trophy) && change.ItemCnt > 0;
}

}  // namespace

RACER_PLAYER_SERVICE(PvPManager);

void PvPMsgHandler::AddListener() {
  // Passes a message on to the views unchanged. The route is bound to the address of the event
  // inside Mgr.
  const auto forward = [&](std::string_view event, auto& listeners) {
    routes.On(event, Bind<&std::remove_reference_t<decltype(listeners)>::Raise>(&listeners));
  };
  routes.On(WsClientEvents::PvPInfoSync, Bind<&PvPManager::SyncPvpData>(&Mgr));
  routes.On(WsClientEvents::PvpMapScenesSync, Bind<&PvPManager::SyncTicket>(&Mgr));
  routes.On(WsClientEvents::PvpRestore, Bind<&PvPManager::GameRestore>(&Mgr));
  forward(WsClientEvents::PvPRankSync, Mgr.Listener.PvpRank);
  forward(WsClientEvents::StageRankSync, Mgr.Listener.PvpStageRank);
  forward(WsClientEvents::GroupRankSync, Mgr.Listener.GroupRank);
  routes.On(WsClientEvents::BestRecordSync, Bind<&PvPManager::BestRecordSync>(&Mgr));
  routes.On(WsClientEvents::BestRecordChange, Bind<&PvPManager::BestRecordChange>(&Mgr));
  routes.On(WsClientEvents::PvpLeagueSync, Bind<&PvpLeague::SyncLeague>(&Mgr.League));
  routes.On(WsClientEvents::PvpLeagueRankSync, Bind<&PvpLeague::SyncLeagueRank>(&Mgr.League));
  routes.OnGrant(net::ItemChangeType::PvpLeagueType,
                 Bind<&PvpLeague::RewardClaimResp>(&Mgr.League));
  // Race results come over the event bus and not as a server message, so they are subscribed apart
  // from the routes.
  core::Bus().Subscribe(Bind<&PvPManager::OnRaceResult>(&Mgr));
}

void PvPManager::SyncPvpData(const pb::SyncPvpResp& message) {
  MaxTrophy = message.seasonmaxtrophy();
  const RewardData trophies{static_cast<std::int32_t>(ResType::Trophy), message.trophy()};
  // CurrencyManager holds the current trophies, this class the season's maximum. Both are set
  // before DataUpdate is raised, so that listeners read the new values.
  core::Context::Services<economy::CurrencyManager>().SyncData(trophies, true);
  Listener.DataUpdate.Raise();
}

void PvPManager::SyncTicket(const pb::PvpMapScenesResp& message) {
  // Replaces the whole list, so a pointer that GetTicket returned earlier must not be used after
  // this.
  ticketList.clear();
  for (const auto& offer : message.matchinfo()) {
    ticketList.push_back(GameTicketUtil::ToGameTicket(offer));
  }
  // Interrupted matchmaking will restart, and must then use the new offer.
  const auto& flow = race::GameFlowManager::Instance();
  const auto game = std::dynamic_pointer_cast<PvpGameData>(flow.GetGameData());
  // If the message held no offers, the game keeps its old ticket. A resumed race has no ticket and
  // does not get one here.
  if (game && game->Ticket && GetTicket() && flow.GamePipeline->Matchmaking.IsInterrupted())
    game->Ticket = *GetTicket();
  Listener.Ticket.Raise();
}

void PvPManager::GameRestore(const pb::MatchResultResp& message) {
  PvpRestorePipeline::Offer(race::RoomDetailUtil::ToDetail(message));
}

void PvPManager::OnRaceResult(const race::EventRaceResult& event) {
  // Results of other modes leave lastChanges alone, as the cast then gives null.
  if (dynamic_cast<const PvPFinishResult*>(event.Result.get())) lastChanges = event.Result->Changes;
}

void PvPManager::BestRecordSync(const pb::BestRecordSync& message) {
  // Merges into the map: a scene that the message does not mention keeps its record.
  for (const auto& [scene, entry] : net::UniqueEntries(message.bestrecordmap())) {
    PvpBestRecord[scene] = entry->value();
  }
}

void PvPManager::BestRecordChange(const pb::BestRecord& message) {
  PvpBestRecord[message.id()] = message;
}

void PvPManager::UseTicket() {
  if (!GetTicket()) return core::TipsDialog::ShowDialog(engine::Localise("label_coming_soon"));
  OpenPreparation<PvpSelectDialog>(PvpSelectDialogCtx{{}, ticketList.at(0)});
}

void PvPManager::StartGameReq(const GameTicket& ticket, std::vector<RewardData> selectItems) {
  lastChanges.clear();  // ShowChange shows only the changes of the latest race
  // Must be stored before the race changes the count, as ShowChange takes it as the starting
  // point.
  core::CPlayerPrefs::SetInt(TrophiesBefore, StageHandler::Trophy());
  auto data = std::make_shared<PvpGameData>();
  // The game data holds its own copy, so a later SyncTicket can empty the list without harm to it.
  data->Ticket = ticket;
  data->MatchType = race::MatchType::CloudMatch;
  data->MatchTips = ticket.Tips;
  data->SelectItems = std::move(selectItems);
  auto& flow = race::GameFlowManager::Instance();
  flow.Init(std::make_shared<PvpPipeline>(), std::move(data));
  flow.GameStart();
}

// Compares with the stored trophies, so that a new stage is shown even if the game was closed after
// the race.
void PvPManager::ShowChange() {
  // Emptying the member here makes a second call find nothing to show.
  const std::vector<RewardData> changes = std::exchange(lastChanges, {});
  const auto trophies = std::ranges::find_if(
      changes, [](const RewardData& change) { return change.GetResType() == ResType::Trophy; });
  const std::int32_t now = StageHandler::Trophy();
  const std::int32_t won = trophies == changes.end() ? 0 : trophies->ItemCnt;
  // Without a stored count, the old one is worked out from the result: 120 trophies now and 25 won
  // give 95. With neither, before equals now and no new stage is found.
  const std::int32_t before = core::CPlayerPrefs::GetInt(TrophiesBefore, now - won);
  core::CPlayerPrefs::DeleteKey(TrophiesBefore);
  // Falling to a lower stage does not count as a new stage; the changes then go to the plain
  // animation below.
  const bool isNewStage =
      before < now && StageHandler::CalStage(before) != StageHandler::CalStage(now);
  if (isNewStage) {
    progression::CareerRoadDialogContext context{{}, before, 0.5f};
    std::ranges::copy_if(changes, std::back_inserter(context.GrowthAnimRewards), IsProgressReward);
    core::Open<progression::CareerRoadDialog>(std::move(context));
  } else if (!changes.empty()) {
    economy::ResAnimHandler::ShowAnim(changes, pb::ResourceAnimationNone);
  }
}

}  // namespace racer::modes
