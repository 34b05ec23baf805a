/*
 * Converts the server's activity messages into the structs that managers and views share, and
 * tells whether a period includes the current server time. Both period checks go through one
 * helper, so they treat starts, ends and the end -1 alike. Nothing here keeps state, so each check
 * has to be repeated as time passes.
 */
#include "progression/activity/activity_data.h"

#include "core/kits/time_kit.h"
#include "progression/unlock/unlock_check.h"
#include "ui/toolkit/red_dot_const.h"

namespace racer::progression {
namespace {

// The start is included and the end is not: for 100 to 200, the times 100 and 199 are within, 200
// is not. With end -1, every time from 100 on is within.
bool IsWithin(std::int64_t start, std::int64_t end) {
  const std::int64_t now = core::TimeKit::GetServerTime();
  return now >= start && (now < end || end == -1);
}

}  // namespace

std::string ActivityDataUtil::GetRedDotKey(std::int32_t activityId) {
  return fmt::format("{}.{}", ui::RedDotConst::HomeEventsActivity, activityId);
}

bool ActivityDataUtil::InActive(const ActivityTime& time) { return IsWithin(time.Start, time.End); }

bool ActivityDataUtil::InRegisterActive(const ActivityTime& time) {
  return IsWithin(time.RegisterStart, time.RegisterEnd);
}

// The clock has 32 bits. An end that it never reaches, such as the year 2100, counts as none.
ActivityTime ActivityDataUtil::ToActivityTime(const pb::ActivityTime& message) {
  const std::int64_t end = message.registerend();
  // 2147483647 is the last end that is kept. 4102444800, the start of 2100, becomes -1, which
  // IsWithin takes as no end. Only the registration end is converted, the other three times pass
  // unchanged.
  const bool isReached = end <= std::numeric_limits<std::int32_t>::max();
  return {message.start(), message.end(), message.registerstart(), isReached ? end : -1};
}

ActivityBasicData ActivityDataUtil::ToActivityBasicData(const pb::ActivityBasic& message) {
  ActivityBasicData data;
  data.ActivityId = message.activityid();
  data.ActivityType = static_cast<net::ModuleType>(message.activitytype());
  data.ActivityTime = ToActivityTime(message.activityperiodinfo());
  // The message counts the other way round: 0 means locked and gives true, any other number gives
  // false.
  data.LockState = message.lockstate() == 0;
  data.UnlockCheck = ConditionUtil::ToConditionCfg(message.unlockcond());
  return data;
}

ActivityEntryData ActivityDataUtil::ToActivityEntryData(const pb::ShowData& message) {
  ActivityEntryData data;
  data.RedirectType = static_cast<ui::RedirectType>(message.redirecttype());
  data.EntryAsset = message.entryasset();
  data.Banner = message.banner();
  data.TitleKey = message.titlekey();
  data.ShowState = message.showstate();
  data.DisplayType = static_cast<ActivityDisplayType>(message.showpos());
  data.Priority = message.priority();
  return data;
}

}  // namespace racer::progression
