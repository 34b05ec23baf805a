#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "net/config/player_records.h"
#include "net/ws/pb.h"
#include "ui/redirect/redirect_manager.h"

namespace racer::progression {

// When an activity runs, and when players can take part. In server seconds. An end of -1 means
// that there is no end.
struct ActivityTime {
  std::int64_t Start = 0, End = 0;
  std::int64_t RegisterStart = 0, RegisterEnd = 0;
};

struct ActivityBasicData {
  std::int32_t ActivityId = 0;
  net::ModuleType ActivityType = net::ModuleType::None;
  progression::ActivityTime ActivityTime;
  bool LockState = false;         // true: still locked for this player
  net::ConditionCfg UnlockCheck;  // what unlocks it
};

// Where an activity is offered.
enum class ActivityDisplayType { None = 0, ActivityPage = 1, MainPageLeft = 2, MainPageRight = 3 };
BOOST_DESCRIBE_ENUM(ActivityDisplayType, None, ActivityPage, MainPageLeft, MainPageRight)

// How an activity is presented in one place, such as the events page.
struct ActivityEntryData {
  ui::RedirectType RedirectType = ui::RedirectType::None;
  std::string EntryAsset;  // a template in ActivityCenter/, such as "HomeItemBeatRun"
  std::string Banner, TitleKey;
  std::int32_t ShowState = 0;
  ActivityDisplayType DisplayType = ActivityDisplayType::None;
  std::int32_t Priority = 0;  // the highest comes first

  bool IsShown() const { return ShowState == 1; }
  std::string GetTemplate() const { return "ActivityCenter/" + EntryAsset; }
};

// Additional data from the activity's owner. Entries show the player's best result.
struct IActivityExData {
  virtual ~IActivityExData() = default;
  virtual std::int32_t GetClaimCount() const { return 0; }  // medals won; 0: no result yet
  virtual std::string GetBestResult() const { return {}; }  // in the player's language
};

struct ActivityTotalData {
  progression::ActivityBasicData ActivityBasicData;
  std::vector<progression::ActivityEntryData> ActivityEntryData;
  std::shared_ptr<const IActivityExData> ActivityExData;  // may be missing
};

// An entry together with its activity, for views.
struct ActivityEntryDataVariants {
  progression::ActivityBasicData ActivityBasicData;
  progression::ActivityEntryData ActivityEntryData;
  std::shared_ptr<const IActivityExData> ActivityExData;
};

struct ActivityDataUtil {
  // The path of the activity's red dot.
  static std::string GetRedDotKey(std::int32_t activityId);
  static bool InActive(const ActivityTime& time);
  static bool InRegisterActive(const ActivityTime& time);
  // Whether the activity is running and unlocked for the player.
  static bool IsAvailable(const ActivityBasicData& data) {
    return !data.LockState && InActive(data.ActivityTime);
  }

  static ActivityTime ToActivityTime(const pb::ActivityTime& message);
  static ActivityBasicData ToActivityBasicData(const pb::ActivityBasic& message);
  static ActivityEntryData ToActivityEntryData(const pb::ShowData& message);
};

}  // namespace racer::progression
