#pragma once

#include <optional>
#include <set>

#include "core/services/manager.h"
#include "core/settings/pref_keys.h"
#include "progression/activity/activity_data.h"

namespace racer::progression {

// Published when a push has changed an activity.
struct EventActivityUpdate {
  std::int32_t ActivityId = 0;
};

// The owner of timed activities: a race mode or the beat run. It registers with the
// ActivityManager, keeps its activities in DataDict, and publishes EventActivityUpdate for each one
// that a push has changed:
//
//   DataDict[id] = {ActivityDataUtil::ToActivityBasicData(data.basicinfo()), entries, exData};
//   core::Bus().Publish(EventActivityUpdate{id});
class IActivitySubManager {
 public:
  virtual ~IActivitySubManager() = default;

  engine::OrderedMap<std::int32_t, ActivityTotalData> DataDict;  // by id

  bool IsActivityIdExist(std::int32_t activityId) const { return DataDict.contains(activityId); }
  // Returns null if there is no such activity.
  const ActivityTotalData* GetActivityTotalData(std::int32_t activityId) const;
  std::vector<ActivityEntryDataVariants> GetActivityEntryData(
      ActivityDisplayType displayType) const;
};

// All timed activities of all owners, and their red dots. Available as
// Context::Services<ActivityManager>().
class ActivityManager : public core::Manager {
 public:
  // The start times of activities whose red dot the player has seen.
  static constexpr core::PlayerKey RedDotShowTime{"Activity_RedDotShowTime"};

  void Init() override;
  void Dispose() override;

  void RegisterSubManager(IActivitySubManager& subManager);

  std::vector<ActivityEntryDataVariants> GetActivityEntryData(
      ActivityDisplayType displayType) const;
  // Returns the activity's first entry for that place, or nullopt if it has none.
  std::optional<ActivityEntryDataVariants> GetActivityEntryDataOfId(
      std::int32_t activityId, ActivityDisplayType displayType) const;
  bool IsActivityEntryExist(ActivityDisplayType displayType, std::int32_t activityId) const {
    return GetActivityEntryDataOfId(activityId, displayType).has_value();
  }

  // Called when the player opens the activity. Its red dot stays off until its next period.
  void DisableRedDot(std::int32_t activityId);

 private:
  static constexpr const char* NextKey = "NextActivity";  // countdown to the next start or end

  const ActivityTotalData* FindActivity(std::int32_t activityId) const;
  bool IsOnEventsPage(std::int32_t activityId) const;
  void OnActivityUpdate(const EventActivityUpdate& update);
  void UpdateRedDot(const ActivityBasicData& data);
  void AwaitNext();
  void OnTimeLeft(std::int32_t seconds);
  static void SetRedDotStatus(std::int32_t activityId, bool enable);
  void LoadRedDotData();
  void SaveRedDot() const;

  std::vector<engine::Ref<IActivitySubManager>> ActivitySubManagers;
  engine::OrderedMap<std::int32_t, std::int64_t> RedDotTimeDict;  // RedDotShowTime, by activity ID
  std::set<std::int32_t> withRedDot;  // IDs of activities that have a red dot, on or off
};

}  // namespace racer::progression
