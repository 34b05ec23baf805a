/*
 * Numbers periods of equal length from the anchor in clock.json.
 */
#include "server/period.h"

#include "server/table.h"
#include "server/timers.h"

namespace racer::server {

namespace {

struct Clock {
  std::int64_t anchor = 0;
  BOOST_DESCRIBE_CLASS(Clock, (), (anchor), (), ())
};

}  // namespace

Period Period::Get(std::int64_t number, std::int64_t length) {
  const std::int64_t start = GetServerRules<Clock, "clock.json">().anchor + number * length;
  return {number, start, start + length};
}

Period Period::GetCurrent(std::int64_t length) {
  // With anchor 1000, length 100 and the time 1250, the number is 2 and the period runs from 1200
  // to 1300.
  return Get((Timers::Now() - Get(0, length).start) / length, length);
}

}  // namespace racer::server
