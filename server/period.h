#pragma once

#include <cstdint>

namespace racer::server {

// A recurring period, such as a day, a week or a season. All periods are counted from the time that
// is set in assets/server/clock.json.
struct Period {
  std::int64_t number = 0;  // starts at 0; players see it from 1
  std::int64_t start = 0, end = 0;

  static Period Get(std::int64_t number, std::int64_t length);
  static Period GetCurrent(std::int64_t length);
};

}  // namespace racer::server
