#pragma once

#include <chrono>
#include <cstdint>
#include <string>

namespace racer::core {

// The current time and its texts. All times are Unix seconds, and days begin at 00:00 UTC; no local
// time zone is used anywhere.
class TimeKit {
 public:
  using Getter = std::int32_t (*)();

  // The server clock installs itself here once it is synchronised.
  static void SetupServerTimeGetter(Getter getter) { serverTimeGetter = getter; }
  // The server's time; before it is known the device's, with an error line.
  static std::int32_t GetServerTime();
  static std::int32_t GetCurrentUnixTimeStamp();
  static std::int64_t GetCurrentUnixTimeStampMil();
  static std::chrono::sys_time<std::chrono::milliseconds> UnixTimeStampToDateTimeUTC(
      double seconds);

  static void SetupTimeOfDay(std::int32_t seconds) { timeOfDay = seconds; }
  // Seconds to the next day; a full day exactly at its start.
  static std::int32_t CalculateDailyRemainTime(std::int32_t current);
  static bool IsSameDayTimestamp(std::int32_t t1, std::int32_t t2);
  static std::int32_t CalculateDays(std::int32_t end, std::int32_t start);  // whole days between
  static std::int32_t CalculateWholeDays(std::int32_t end,
                                         std::int32_t start);  // days begun between

  // The two greatest units: "1d 1h", "23h 59m", "1m 1s", "59s".
  static std::string TimeLeftFormat(std::int32_t seconds);
  static std::string TimeLeftFormatInCountDown(std::int32_t seconds);  // "2d 03:00:59", "05:07:09"
  // Days and hours or hours and minutes, rounded up: "0h 1m".
  static std::string TimeLeftFormatSimple(std::int32_t seconds);
  static std::string TimeFormatInMinSec(std::int32_t seconds);        // "61:01"
  static std::string TimeFormatInHrsMinSec(std::int32_t seconds);     // "25:01:01"
  static std::string TimeFormatInHrsMin(std::int32_t seconds);        // "25:01"
  static std::string TimeFormatInHrsMinString(std::int32_t seconds);  // "25h 1min"
  static std::string TimeFormatInDayHrsMinSec(std::int32_t seconds);  // "1d 01h:01m", "05h:07m:09s"
  static std::string TimeFormationInYearMonthDay(std::int32_t time);  // "2024/3/7"

  // A localisation key, or a key, "," and the number to fill in; empty when it is over 30 days ago.
  static std::string AgoFormat(std::int64_t last, std::int64_t current);
  // The shorter scale: just now, hours, at most 7 days.
  static std::string AgoFormatII(std::int64_t last, std::int64_t current);

 private:
  static inline std::int32_t timeOfDay = 86400;
  static inline Getter serverTimeGetter = nullptr;
};

}  // namespace racer::core
