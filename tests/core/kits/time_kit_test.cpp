/*
 * Checks the formatting of durations, dates and ages, and the counting of days, at the points
 * where a unit or a day changes. Everything is given in seconds, so days begin at multiples of
 * 86400.
 */
#include "core/kits/time_kit.h"

#include <gtest/gtest.h>

namespace racer::core {
namespace {

TEST(TimeKit, FormatsDurations) {
  struct Case {
    std::string (*format)(std::int32_t);
    std::int32_t seconds;
    const char* expected;
  };
  // 90061 s are 1 day, 1 hour, 1 minute and 1 second. TimeLeftFormat drops what lies below its two
  // largest units and gives "1d 1h", while the simple format rounds up to "1d 2h", just as 59 s
  // become a full minute.
  for (const Case& c : std::initializer_list<Case>{
           {TimeKit::TimeLeftFormat, -5, "-5s"},
           {TimeKit::TimeLeftFormat, 60, "1m"},
           {TimeKit::TimeLeftFormat, 3599, "59m 59s"},
           {TimeKit::TimeLeftFormat, 3661, "1h 1m"},
           {TimeKit::TimeLeftFormat, 86400, "1d"},
           {TimeKit::TimeLeftFormat, 90061, "1d 1h"},
           {TimeKit::TimeLeftFormatInCountDown, 18429, "05:07:09"},
           {TimeKit::TimeLeftFormatInCountDown, 183659, "2d 03:00:59"},
           {TimeKit::TimeLeftFormatSimple, 59, "0h 1m"},
           {TimeKit::TimeLeftFormatSimple, 3599, "1h"},
           {TimeKit::TimeLeftFormatSimple, 86399, "1d"},
           {TimeKit::TimeLeftFormatSimple, 90061, "1d 2h"},
           {TimeKit::TimeFormatInHrsMinSec, 90061, "25:01:01"},
           {TimeKit::TimeFormationInYearMonthDay, 1709800000, "2024/3/7"}}) {
    EXPECT_EQ(c.format(c.seconds), c.expected) << c.seconds;
  }
}

TEST(TimeKit, CountsDaysAndFormatsAges) {
  // Exactly at midnight a whole day remains, not 0.
  EXPECT_EQ(TimeKit::CalculateDailyRemainTime(86400 * 3), 86400);
  EXPECT_FALSE(TimeKit::IsSameDayTimestamp(86399, 86400));
  EXPECT_EQ(TimeKit::CalculateDays(200000, 100000), 1);
  // The times are 86401 s apart but lie in day 2 and day 0, and it is the days that are
  // subtracted.
  EXPECT_EQ(TimeKit::CalculateWholeDays(172800, 86399), 2);
  constexpr int day = 86400;
  EXPECT_EQ(TimeKit::AgoFormat(0, 150), "minutes_ago_format,2");
  EXPECT_EQ(TimeKit::AgoFormat(0, 2 * day), "days_ago_format,2");
  // Weeks are rounded up, 10 days making 2, whereas 150 s above are cut to 2 minutes.
  EXPECT_EQ(TimeKit::AgoFormat(0, 10 * day), "weeks_ago_format,2");
  EXPECT_EQ(TimeKit::AgoFormat(0, 45 * day), "");
  // AgoFormatII stops at 7 days where AgoFormat returns nothing.
  EXPECT_EQ(TimeKit::AgoFormatII(0, 45 * day), "days_ago_format,7");
}

}  // namespace
}  // namespace racer::core
