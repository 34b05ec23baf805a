/*
 * Turns the server's relay messages into RelayRaceData and passes them on to the shared activity
 * code. A sync push reaches OnRaceDataResp through the routes, and each of its entries is
 * converted and given to SyncActivity. When a race is offered, Offer copies the round numbers from
 * that data into the game data, where the pipeline later reads them.
 */
#include "modes/relay_race/relay_race_manager.h"

#include "core/services/player_services.h"
#include "engine/data/localisation.h"
#include "modes/relay_race/relay_race_pipeline.h"
#include "net/push/map_entries.h"
#include "net/push/ws_client_events.h"

namespace racer::modes {

using engine::Bind;
using net::WsClientEvents;

RACER_PLAYER_SERVICE(RelayRaceManager);

std::shared_ptr<RelayRaceData> RelayRaceDataUtil::ToRelayRaceData(
    const pb::RelayRaceNewData& message) {
  auto data = std::make_shared<RelayRaceData>();
  data->Read(message);
  data->BestScore = message.score();
  data->RaceRound = message.relayracecnt();
  data->MaxRaceRound = message.relayracelevelcnt();
  for (const std::int32_t athlete : message.usedathlete()) data->UsedAthlete.insert(athlete);
  // Repacks the standings as RankUserInfo, the type that RelayRaceRankItem::Setup takes. The list
  // starts empty, so it holds just the places of this message.
  for (const pb::RelayRaceRank& place : message.relayracerank()) {
    pb::RankUserInfo& row = *data->RoundRankList.Add();
    row.mutable_userinfo()->set_nickname(place.name());
    row.mutable_userinfo()->set_userid(place.userid());
    row.mutable_userinfo()->set_faceurl(place.faceurl());
    row.set_rank(place.rank());
    row.set_score(place.score());
  }
  return data;
}

std::string RelayRaceData::GetBestResult() const {
  return engine::Localise("label_event_relay_point", BestScore);
}

void RelayRaceMsgHandler::AddListener() {
  routes.On(WsClientEvents::RelayRaceSync, Bind<&RelayRaceManager::OnRaceDataResp>(&Mgr));
  routes.On(WsClientEvents::RelayRaceRankResult, Bind<&RelayRaceManager::OnRaceRankResp>(&Mgr));
}

void RelayRaceManager::Init() {
  ManagerOf::Init();
  RegisterActivities();
}

void RelayRaceManager::OnRaceDataResp(const pb::RelayRaceNewSync& sync) {
  for (const auto& [key, entry] : net::UniqueEntries(sync.relayracemap())) {
    SyncActivity(ActivityRaceDataUtil::ToActivityTotalData(
        entry->value(), RelayRaceDataUtil::ToRelayRaceData(entry->value())));
  }
}

std::shared_ptr<race::GamePipeline> RelayRaceManager::CreatePipeline() const {
  return std::make_shared<RelayRacePipeline>();
}

std::shared_ptr<ActivityGameData> RelayRaceManager::CreateGameData() const {
  return std::make_shared<RelayRaceGameData>();
}

void RelayRaceManager::Offer(const ActivityRaceData& raceData, ActivityGameData& game) const {
  ActivityRaceManager::Offer(raceData, game);
  // Both casts rely on this class creating the objects: ToRelayRaceData makes the race data and
  // CreateGameData the game data.
  const auto& relay = static_cast<const RelayRaceData&>(raceData);
  auto& round = static_cast<RelayRaceGameData&>(game);
  round.RaceRound = relay.RaceRound;
  // RaceRound counts completed rounds. With MaxRaceRound 4, the round offered after 3 completed
  // ones is the last, as 3 + 1 == 4.
  round.FinalRound = relay.RaceRound + 1 == relay.MaxRaceRound;
}

}  // namespace racer::modes
