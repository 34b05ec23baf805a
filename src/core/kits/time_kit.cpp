/*
 * Reads the clock, compares days and turns second counts into texts. The server's time comes from
 * a getter stored in a static; until it is set, the device's clock answers. Day comparisons use
 * the configurable timeOfDay, while the texts split seconds by the fixed constants, mostly through
 * Parts. The Ago functions return text keys, with a number after a comma where needed, rather than
 * finished texts.
 */
#include "core/kits/time_kit.h"

#include <fmt/core.h>

#include "engine/base/log.h"
#include "engine/loop/time.h"

namespace racer::core {
namespace {

constexpr std::int32_t Day = 86400, Hour = 3600, Minute = 60;

struct Parts {
  // The initialisers read the parameter `s`, which hides the member: 93784 becomes 1, 2, 3 and 4.
  explicit Parts(std::int32_t s) : d(s / Day), h(s / Hour % 24), m(s / Minute % 60), s(s % 60) {}
  std::int32_t d, h, m, s;
};

// "1d 2h", or "1d" if the smaller unit is 0.
std::string TwoUnits(std::int32_t greater, char greaterUnit, std::int32_t smaller,
                     char smallerUnit) {
  return smaller == 0 ? fmt::format("{}{}", greater, greaterUnit)
                      : fmt::format("{}{} {}{}", greater, greaterUnit, smaller, smallerUnit);
}

}  // namespace

std::int32_t TimeKit::GetServerTime() {
  if (serverTimeGetter) return serverTimeGetter();
  engine::LogError("server time getter error, please setup");
  return GetCurrentUnixTimeStamp();
}

std::int32_t TimeKit::GetCurrentUnixTimeStamp() {
  // Divides in 64 bits first, since the milliseconds would not fit in 32.
  return static_cast<std::int32_t>(GetCurrentUnixTimeStampMil() / 1000);
}

std::int64_t TimeKit::GetCurrentUnixTimeStampMil() { return engine::Time::UtcMilliseconds(); }

std::chrono::sys_time<std::chrono::milliseconds> TimeKit::UnixTimeStampToDateTimeUTC(
    double seconds) {
  return std::chrono::sys_time<std::chrono::milliseconds>(
      std::chrono::milliseconds(static_cast<std::int64_t>(seconds * 1000)));
}

std::int32_t TimeKit::CalculateDailyRemainTime(std::int32_t current) {
  return timeOfDay - current % timeOfDay;
}

bool TimeKit::IsSameDayTimestamp(std::int32_t t1, std::int32_t t2) {
  return t1 / timeOfDay == t2 / timeOfDay;
}

std::int32_t TimeKit::CalculateDays(std::int32_t end, std::int32_t start) {
  // From 80000 to 90000 gives 0 by default, since 10000 seconds are less than a day;
  // CalculateWholeDays gives 1 because 86400 lies between.
  return start >= end ? 0 : (end - start) / timeOfDay;
}

std::int32_t TimeKit::CalculateWholeDays(std::int32_t end, std::int32_t start) {
  return start >= end ? 0 : end / timeOfDay - start / timeOfDay;
}

std::string TimeKit::TimeLeftFormat(std::int32_t seconds) {
  const Parts t(seconds);
  if (seconds >= Day) return TwoUnits(t.d, 'd', t.h, 'h');
  if (seconds >= Hour) return TwoUnits(t.h, 'h', t.m, 'm');
  if (seconds >= Minute) return TwoUnits(t.m, 'm', t.s, 's');
  return fmt::format("{}s", seconds);
}

std::string TimeKit::TimeLeftFormatInCountDown(std::int32_t seconds) {
  const Parts t(seconds);
  const std::string clock = fmt::format("{:02}:{:02}:{:02}", t.h, t.m, t.s);
  return seconds < Day ? clock : fmt::format("{}d {}", t.d, clock);
}

std::string TimeKit::TimeLeftFormatSimple(std::int32_t seconds) {
  Parts t(seconds);
  if (t.d >= 1) {
    // Rounds leftover minutes up to an hour: 1d 2h 3m counts as 1d 3h.
    t.h += t.m > 0;
  } else {
    t.m += t.s > 0;
  }
  // Carries minutes before hours, as a full hour can complete a day: 86399 is 23h 59m 59s, goes to
  // 60 minutes, then 24 hours, and shows 1d.
  if (t.m == 60) {
    ++t.h;
    t.m = 0;
  }
  if (t.h == 24) {
    ++t.d;
    t.h = 0;
  }
  return t.d >= 1 ? TwoUnits(t.d, 'd', t.h, 'h') : TwoUnits(t.h, 'h', t.m, 'm');
}

std::string TimeKit::TimeFormatInMinSec(std::int32_t seconds) {
  return fmt::format("{:02}:{:02}", seconds / Minute, seconds % Minute);
}

std::string TimeKit::TimeFormatInHrsMinSec(std::int32_t seconds) {
  const Parts t(seconds);
  // Hours come from the whole count because t.h wraps at 24: 90061 shows 25:01:01.
  return fmt::format("{:02}:{:02}:{:02}", seconds / Hour, t.m, t.s);
}

std::string TimeKit::TimeFormatInHrsMin(std::int32_t seconds) {
  return fmt::format("{:02}:{:02}", seconds / Hour, Parts(seconds).m);
}

std::string TimeKit::TimeFormatInHrsMinString(std::int32_t seconds) {
  return fmt::format("{}h {}min", seconds / Hour, Parts(seconds).m);
}

std::string TimeKit::TimeFormatInDayHrsMinSec(std::int32_t seconds) {
  const Parts t(seconds);
  return seconds >= Day ? fmt::format("{}d {:02}h:{:02}m", t.d, t.h, t.m)
                        : fmt::format("{:02}h:{:02}m:{:02}s", t.h, t.m, t.s);
}

std::string TimeKit::TimeFormationInYearMonthDay(std::int32_t time) {
  using namespace std::chrono;
  // Cuts the time to its UTC day, which the calendar conversion needs.
  const year_month_day date(floor<days>(sys_seconds(seconds(time))));
  return fmt::format("{}/{}/{}", static_cast<int>(date.year()), static_cast<unsigned>(date.month()),
                     static_cast<unsigned>(date.day()));
}

std::string TimeKit::AgoFormat(std::int64_t last, std::int64_t current) {
  // Division truncates toward zero, so a `last` less than a day ahead gives 0 days and reads as
  // just_now; a day or more ahead gives an empty text.
  const std::int64_t seconds = current - last, days = seconds / Day;
  if (days > 30 || days < 0) return {};
  // Weeks are rounded up: 7 days give 1, 8 give 2 and 30 give 5.
  if (days >= 7) return fmt::format("weeks_ago_format,{}", (days + 6) / 7);
  if (days >= 2) return fmt::format("days_ago_format,{}", days);
  if (days == 1) return "yesterday";
  if (seconds < Minute) return "just_now";
  if (seconds < 2 * Minute) return "1_minute_ago";
  if (seconds < Hour) return fmt::format("minutes_ago_format,{}", seconds / Minute);
  if (seconds < 2 * Hour) return "1_hour_ago";
  return fmt::format("hour_ago_format,{}", seconds / Hour);
}

std::string TimeKit::AgoFormatII(std::int64_t last, std::int64_t current) {
  const std::int64_t seconds = current - last;
  if (seconds < Hour) return "just_now";
  if (seconds < Day) return fmt::format("hour_ago_format,{}", seconds / Hour);
  // The template argument is needed because the quotient is 64-bit and 7 is an int.
  return fmt::format("days_ago_format,{}", std::min<std::int64_t>(seconds / Day, 7));
}

}  // namespace racer::core
