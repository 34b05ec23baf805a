/*
 * Stores the activities that are synced, tracks how many medals the player has seen in each, and
 * starts their races. A sync replaces the stored data, settles the seen count, renews the offer of
 * an interrupted race, and only then publishes the update, so that listeners read the finished
 * state. Seen counts are held in LastClaimEd and in the player preferences. Derived managers
 * supply the pipeline and can extend the game data and the offer.
 */
#include "modes/activity_race/activity_race_manager.h"

#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "core/settings/player_prefs.h"
#include "engine/base/find_value.h"
#include "modes/activity_race/activity_pipeline.h"

namespace racer::modes {

using progression::ActivityDataUtil;

namespace {

// The id is part of the key, so each activity has its own count: activity 7 uses seen_medals_7.
std::string GetMedalsKey(std::int32_t activityId) {
  return fmt::format("seen_medals_{}", activityId);
}
std::int32_t ReadMedals(std::int32_t activityId, std::int32_t otherwise) {
  return core::CPlayerPrefs::GetInt(core::PlayerKey{GetMedalsKey(activityId)}, otherwise);
}

}  // namespace

void ActivityRaceManager::RegisterActivities() {
  if (auto* const activities = core::Context::FindService<progression::ActivityManager>())
    activities->RegisterSubManager(*this);
}

progression::ActivityTotalData ActivityRaceDataUtil::ToActivityTotalData(
    const pb::ActivityBasic& basic, const google::protobuf::RepeatedPtrField<pb::ShowData>& entries,
    std::shared_ptr<const ActivityRaceData> data) {
  progression::ActivityTotalData total;
  total.ActivityBasicData = ActivityDataUtil::ToActivityBasicData(basic);
  for (const pb::ShowData& entry : entries)
    total.ActivityEntryData.push_back(ActivityDataUtil::ToActivityEntryData(entry));
  total.ActivityExData = std::move(data);
  return total;
}

void ActivityRaceManager::SyncActivity(progression::ActivityTotalData activity) {
  // Both values must be read before `activity` is moved into the dictionary.
  const std::int32_t id = activity.ActivityBasicData.ActivityId,
                     claimed = activity.ActivityExData->GetClaimCount();
  DataDict[id] = std::move(activity);
  const auto* const seen = engine::FindValue(LastClaimEd, id);
  // The count in memory has priority over the stored one. If neither exists, the number of medals
  // won is used, so that medals from before the first sync do not count as unseen.
  const std::int32_t before = seen ? *seen : ReadMedals(id, claimed);
  // The seen count may not exceed the medals won. With 3 seen and 1 won, 1 is recorded; with 1
  // seen and 3 won, 1 remains and two medals are still unseen.
  RecordMedals(id, std::min(before, claimed));
  // Interrupted matchmaking will restart, and must then use the new offer.
  const auto& flow = race::GameFlowManager::Instance();
  const auto game = std::dynamic_pointer_cast<ActivityGameData>(flow.GetGameData());
  if (game && game->ActivityId == id && flow.GamePipeline->Matchmaking.IsInterrupted())
    Offer(*GetRaceData(id), *game);
  core::Bus().Publish(progression::EventActivityUpdate{id});
}

void ActivityRaceManager::RecordMedals(std::int32_t activityId, std::int32_t seen) {
  LastClaimEd[activityId] = seen;
  // The default of -1 differs from any real count, so a missing entry is written even for 0, while
  // an unchanged count causes no write.
  if (ReadMedals(activityId, -1) != seen)
    core::CPlayerPrefs::SetInt(core::PlayerKey{GetMedalsKey(activityId)}, seen);
}

void ActivityRaceManager::OnRaceRankResp(const pb::ActivityRankResp& resp) {
  core::Bus().Publish(progression::EventActivityRank{resp});
}

std::shared_ptr<const ActivityRaceData> ActivityRaceManager::GetRaceData(
    std::int32_t activityId) const {
  const auto* const activity = GetActivityTotalData(activityId);
  // The static cast is unchecked and relies on the stored extra data being an ActivityRaceData,
  // the type that ToActivityTotalData takes.
  return activity ? std::static_pointer_cast<const ActivityRaceData>(activity->ActivityExData)
                  : nullptr;
}

std::shared_ptr<ActivityGameData> ActivityRaceManager::CreateGameData() const {
  return std::make_shared<ActivityGameData>();
}

void ActivityRaceManager::Offer(const ActivityRaceData& raceData, ActivityGameData& game) const {
  game.Ticket = raceData.GameTicket;
}

void ActivityRaceManager::StartGameReq(std::int32_t activityId, const ActivityRaceData& raceData,
                                       std::vector<core::RewardData> selectItems) const {
  auto data = CreateGameData();
  data->ActivityId = activityId;
  // Offer fills the ticket, so it must run before MatchTips is copied from it.
  Offer(raceData, *data);
  data->MatchType = race::MatchType::CloudMatch;
  data->MatchTips = data->Ticket.Tips;
  data->SelectItems = std::move(selectItems);
  auto& flow = race::GameFlowManager::Instance();
  flow.Init(CreatePipeline(), std::move(data));
  flow.GameStart();
}

}  // namespace racer::modes
