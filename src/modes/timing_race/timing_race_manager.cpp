/*
 * Turns the time trial messages of the server into activity data and answers questions about it.
 * AddListener routes the sync and ranking events to the manager, and OnRaceDataResp converts each
 * entry and hands it to SyncActivity. The manager also creates the pipeline for a trial.
 */
#include "modes/timing_race/timing_race_manager.h"

#include "core/kits/game_utils.h"
#include "core/services/player_services.h"
#include "modes/timing_race/timing_race_pipeline.h"
#include "net/push/map_entries.h"
#include "net/push/ws_client_events.h"

namespace racer::modes {

using engine::Bind;
using net::WsClientEvents;

RACER_PLAYER_SERVICE(TimingRaceManager);

std::string TimingRaceData::GetBestResult() const {
  return core::GameUtils::TimeFormatToSeconds(Score);
}

std::shared_ptr<TimingRaceData> TimingRaceDataUtil::ToTimingRaceData(
    const pb::TimingRaceNewData& message) {
  auto data = std::make_shared<TimingRaceData>();
  // Score is the member that TimingRaceData adds to its base, so it is copied separately.
  data->Read(message);
  data->Score = message.score();
  return data;
}

void TimingRaceMsgHandler::AddListener() {
  routes.On(WsClientEvents::TimingRaceSync, Bind<&TimingRaceManager::OnRaceDataResp>(&Mgr));
  routes.On(WsClientEvents::TimingRaceRankResult, Bind<&TimingRaceManager::OnRaceRankResp>(&Mgr));
}

void TimingRaceManager::Init() {
  // This override replaces the inherited Init, so the base's part has to be called by name.
  ManagerOf::Init();
  RegisterActivities();
}

void TimingRaceManager::OnRaceDataResp(const pb::TimingRaceNewSync& sync) {
  for (const auto& [key, entry] : net::UniqueEntries(sync.timingracemap())) {
    SyncActivity(ActivityRaceDataUtil::ToActivityTotalData(
        entry->value(), TimingRaceDataUtil::ToTimingRaceData(entry->value())));
  }
}

std::shared_ptr<race::GamePipeline> TimingRaceManager::CreatePipeline() const {
  return std::make_shared<TimingRacePipeline>();
}

std::optional<int> TimingRaceManager::GetClaimCount() const {
  // TimingRaceGameData is an alias of ActivityGameData, so the cast alone does not prove that the
  // race is a time trial. The lookup of its ActivityId in this manager must succeed too, or the
  // result is nullopt.
  const auto game = std::dynamic_pointer_cast<const TimingRaceGameData>(
      race::GameFlowManager::Instance().GetGameData());
  const auto data = game ? GetRaceData(game->ActivityId) : nullptr;
  return data ? std::optional(data->ClaimCount) : std::nullopt;
}

}  // namespace racer::modes
