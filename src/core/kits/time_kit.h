#pragma once

#include <chrono>
#include <cstdint>
#include <string>

namespace racer::core {

// The current time, and texts for times. All times are Unix seconds, and days begin at 00:00 UTC.
// The local time zone is never used.
class TimeKit {
 public:
  using Getter = std::int32_t (*)();

  // Called by the server clock once it is synchronized.
  static void SetupServerTimeGetter(Getter getter) { serverTimeGetter = getter; }
  // Returns the server's time, or the device's time until the server's is known.
  static std::int32_t GetServerTime();
  static std::int32_t GetCurrentUnixTimeStamp();
  static std::int64_t GetCurrentUnixTimeStampMil();
  static std::chrono::sys_time<std::chrono::milliseconds> UnixTimeStampToDateTimeUTC(
      double seconds);

  static void SetupTimeOfDay(std::int32_t seconds) { timeOfDay = seconds; }
  // Seconds until the next day. Exactly at the start of a day, a full day.
  static std::int32_t CalculateDailyRemainTime(std::int32_t current);
  static bool IsSameDayTimestamp(std::int32_t t1, std::int32_t t2);
  // Returns how many times 24 hours have passed.
  static std::int32_t CalculateDays(std::int32_t end, std::int32_t start);
  // Returns how many times a new day has begun.
  static std::int32_t CalculateWholeDays(std::int32_t end, std::int32_t start);

  // The two largest units: "1d 1h", "23h 59m", "1m 1s", "59s".
  static std::string TimeLeftFormat(std::int32_t seconds);
  static std::string TimeLeftFormatInCountDown(std::int32_t seconds);  // "2d 03:00:59", "05:07:09"
  // Days and hours, or hours and minutes, rounded up: "0h 1m".
  static std::string TimeLeftFormatSimple(std::int32_t seconds);
  static std::string TimeFormatInMinSec(std::int32_t seconds);        // "61:01"
  static std::string TimeFormatInHrsMinSec(std::int32_t seconds);     // "25:01:01"
  static std::string TimeFormatInHrsMin(std::int32_t seconds);        // "25:01"
  static std::string TimeFormatInHrsMinString(std::int32_t seconds);  // "25h 1min"
  static std::string TimeFormatInDayHrsMinSec(std::int32_t seconds);  // "1d 01h:01m", "05h:07m:09s"
  static std::string TimeFormationInYearMonthDay(std::int32_t time);  // "2024/3/7"

  // Returns the key of a text that says how long ago `last` was. If the text needs a number, the
  // number follows: "minutes_ago_format,5". Empty after 30 days.
  static std::string AgoFormat(std::int64_t last, std::int64_t current);
  // Like AgoFormat, but with fewer texts: "just now" for the first hour, then hours, then 1 to 7
  // days.
  static std::string AgoFormatII(std::int64_t last, std::int64_t current);

 private:
  static inline std::int32_t timeOfDay = 86400;
  static inline Getter serverTimeGetter = nullptr;
};

}  // namespace racer::core
