/*
 * Gathers the activities of all registered owners for views, and works out the red dots of those
 * on the events page. The data stays in each owner's DataDict and is read anew on every call, so
 * an owner must change DataDict before it publishes EventActivityUpdate. An update first drops
 * dots that no longer belong on the page, then computes the dot of the changed activity and
 * restarts one shared countdown. When that ends, all activities are updated again. The periods
 * that the player has seen are kept in the player preferences.
 */
#include "progression/activity/activity_manager.h"

#include "core/events/event_bus.h"
#include "core/kits/time_kit.h"
#include "core/services/player_services.h"
#include "core/settings/player_prefs.h"
#include "engine/base/find_value.h"
#include "engine/data/asset_files.h"
#include "engine/data/json.h"
#include "ui/toolkit/count_down_center.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::progression {

using engine::Bind;

RACER_PLAYER_SERVICE(ActivityManager);

const ActivityTotalData* IActivitySubManager::GetActivityTotalData(std::int32_t activityId) const {
  return engine::FindValue(DataDict, activityId);
}

// Returns one element per matching entry, so an activity with two entries for the place appears
// twice. Hidden entries are included; callers have to check IsShown.
std::vector<ActivityEntryDataVariants> IActivitySubManager::GetActivityEntryData(
    ActivityDisplayType displayType) const {
  std::vector<ActivityEntryDataVariants> entries;
  for (const auto& [id, activity] : DataDict) {
    for (const ActivityEntryData& entry : activity.ActivityEntryData) {
      if (entry.DisplayType != displayType) continue;
      entries.push_back({activity.ActivityBasicData, entry, activity.ActivityExData});
    }
  }
  return entries;
}

void ActivityManager::Init() {
  core::Bus().Subscribe<EventActivityUpdate>(Bind<&ActivityManager::OnActivityUpdate>(this));
  LoadRedDotData();
}

void ActivityManager::Dispose() {
  // Must bind the same method and object as in Init to match that subscription.
  core::Bus().Unsubscribe<EventActivityUpdate>(Bind<&ActivityManager::OnActivityUpdate>(this));
  ActivitySubManagers.clear();
}

void ActivityManager::RegisterSubManager(IActivitySubManager& subManager) {
  auto& owners = ActivitySubManagers;
  // An owner that registers twice is kept once. Otherwise GetActivityEntryData would return its
  // entries twice.
  if (std::ranges::find(owners, &subManager) == owners.end()) {
    owners.push_back(&subManager);
  }
}

std::vector<ActivityEntryDataVariants> ActivityManager::GetActivityEntryData(
    ActivityDisplayType displayType) const {
  std::vector<ActivityEntryDataVariants> entries;
  for (const auto& owner : ActivitySubManagers) {
    if (!owner) continue;
    auto more = owner->GetActivityEntryData(displayType);
    std::move(more.begin(), more.end(), std::back_inserter(entries));
  }
  return entries;
}

// If several owners know the ID, the first one counts.
const ActivityTotalData* ActivityManager::FindActivity(std::int32_t activityId) const {
  for (const auto& owner : ActivitySubManagers) {
    const auto* const activity = owner ? owner->GetActivityTotalData(activityId) : nullptr;
    if (activity) return activity;
  }
  return nullptr;
}

std::optional<ActivityEntryDataVariants> ActivityManager::GetActivityEntryDataOfId(
    std::int32_t activityId, ActivityDisplayType displayType) const {
  // Looks only at the first owner that knows the ID. If its activity has no entry for this place,
  // the result is nullopt, even if a later owner has one.
  const ActivityTotalData* const activity = FindActivity(activityId);
  if (!activity) return {};
  const auto& entries = activity->ActivityEntryData;
  const auto entry = std::ranges::find_if(
      entries, [&](const auto& candidate) { return candidate.DisplayType == displayType; });
  if (entry == entries.end()) return {};
  return ActivityEntryDataVariants{activity->ActivityBasicData, *entry, activity->ActivityExData};
}

// Activities that the events page doesn't show have no red dot. Otherwise, the page's tab would
// have a dot that players cannot clear.
void ActivityManager::OnActivityUpdate(const EventActivityUpdate& update) {
  // Checks every activity with a dot, not just the updated one, because others may have left the
  // page meanwhile. The dot is turned off before the ID is dropped, since afterwards no sweep
  // would reach it.
  std::erase_if(withRedDot, [this](std::int32_t id) {
    const bool isGone = !IsOnEventsPage(id);
    if (isGone) SetRedDotStatus(id, false);
    return isGone;
  });
  if (IsOnEventsPage(update.ActivityId)) {
    // FindActivity can't return null here: IsOnEventsPage has just found the same activity.
    UpdateRedDot(FindActivity(update.ActivityId)->ActivityBasicData);
  }
}

// The server may name a template that this version of the game lacks. The page omits such entries.
bool ActivityManager::IsOnEventsPage(std::int32_t activityId) const {
  const ActivityTotalData* const activity = FindActivity(activityId);
  return activity &&
         std::ranges::any_of(activity->ActivityEntryData, [](const ActivityEntryData& entry) {
           // One visible entry with an existing template is enough. For "HomeItemBeatRun", the
           // file is templates/ActivityCenter/HomeItemBeatRun.xml.
           return entry.DisplayType == ActivityDisplayType::ActivityPage && entry.IsShown() &&
                  engine::FindAssetFile("templates/" + entry.GetTemplate() + ".xml");
         });
}

void ActivityManager::UpdateRedDot(const ActivityBasicData& data) {
  const auto* const seen = engine::FindValue(RedDotTimeDict, data.ActivityId);
  // Seen applies to one period, identified by its start. If 1000 is saved and the activity returns
  // with start 2000, the dot can light up again.
  const bool isSeen = seen && *seen == data.ActivityTime.Start;
  const bool isOpen = !data.LockState && ActivityDataUtil::InRegisterActive(data.ActivityTime);
  SetRedDotStatus(data.ActivityId, isOpen && !isSeen);
  // Inserted even if the dot is off, so that the sweep in OnActivityUpdate covers it too.
  withRedDot.insert(data.ActivityId);
  AwaitNext();
}

// Schedules an update of the red dots for when the next activity starts or ends.
void ActivityManager::AwaitNext() {
  // One day in seconds. It is the wait if no start or end is nearer, and keeps the difference
  // within the 32 bits of the countdown.
  constexpr std::int64_t LongestWait = 86'400;
  const std::int64_t now = core::TimeKit::GetServerTime();
  std::int64_t next = now + LongestWait;
  for (const auto& owner : ActivitySubManagers) {
    if (!owner) continue;
    for (const auto& [id, activity] : owner->DataDict) {
      const ActivityTime& time = activity.ActivityBasicData.ActivityTime;
      for (const std::int64_t moment : {time.RegisterStart, time.RegisterEnd}) {
        // Past moments don't count, and neither does an end of -1. If now is 1000 and the moments
        // are 900, 1600 and 5000, next is 1600 and the wait 600 seconds.
        if (moment > now) next = std::min(next, moment);
      }
    }
  }
  auto& clock = ui::CountDownCenter::DefaultCenter();
  // All calls share NextKey, so the previous countdown is stopped before one with the new time
  // starts.
  clock.StopCountDown(NextKey);
  clock.StartCountDown(static_cast<std::int32_t>(next - now), NextKey,
                       Bind<&ActivityManager::OnTimeLeft>(this));
}

void ActivityManager::OnTimeLeft(std::int32_t seconds) {
  // Reports with time remaining are ignored; only the end of the countdown matters.
  if (seconds > 0) return;
  for (const auto& owner : ActivitySubManagers) {
    if (!owner) continue;
    // Calls the handler directly instead of publishing, so other subscribers aren't notified. For
    // activities on the events page, this also leads to AwaitNext, which starts the next
    // countdown.
    for (const auto& [id, activity] : owner->DataDict) OnActivityUpdate({id});
  }
}

void ActivityManager::SetRedDotStatus(std::int32_t activityId, bool enable) {
  // Without a RedDotManager, the change is dropped. The dot is set again only when something calls
  // this method anew.
  if (auto* const dots = core::Context::FindService<ui::RedDotManager>()) {
    dots->SetInvoke(ActivityDataUtil::GetRedDotKey(activityId), enable ? 1 : 0, false);
  }
}

void ActivityManager::DisableRedDot(std::int32_t activityId) {
  SetRedDotStatus(activityId, false);
  const ActivityTotalData* const activity = FindActivity(activityId);
  if (!activity) return;
  // Without this record, the next update would turn the dot on again while registration is open.
  // An unknown activity has no start to record, so only its dot is turned off.
  RedDotTimeDict[activityId] = activity->ActivityBasicData.ActivityTime.Start;
  SaveRedDot();
}

void ActivityManager::SaveRedDot() const {
  core::CPlayerPrefs::SetString(RedDotShowTime, engine::WriteJson(RedDotTimeDict));
}

void ActivityManager::LoadRedDotData() {
  const std::string saved = core::CPlayerPrefs::GetString(RedDotShowTime);
  // If nothing has been saved, the dictionary stays as it is and no activity counts as seen.
  if (!saved.empty()) engine::ReadJsonOrLog(saved, RedDotTimeDict, RedDotShowTime.name);
}

}  // namespace racer::progression
