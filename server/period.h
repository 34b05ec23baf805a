#pragma once

#include <cstdint>

namespace racer::server {

// A stretch of time that comes again and again: a day, a week, a season. All of them count from the
// moment that assets/server/clock.json names.
struct Period {
  std::int64_t number = 0;  // from 0; players count from 1
  std::int64_t start = 0, end = 0;

  static Period Get(std::int64_t number, std::int64_t length);
  static Period GetCurrent(std::int64_t length);
};

}  // namespace racer::server
