/*
 * Formats millisecond counts as minutes and seconds; hours are not split off, so minutes can
 * exceed 59.
 */
#pragma once

#include <cstdint>
#include <string>

namespace racer::core {

struct GameUtils {
  static std::string TimeFormatToMin(std::int64_t milliseconds);           // 1'23''
  static std::string TimeFormatToSeconds(std::int64_t totalMilliseconds);  // 1'23''45
};

}  // namespace racer::core
