/*
 * Splits milliseconds into minutes, seconds and hundredths by integer division, so fractions are
 * cut: 83456 gives 1'23'', and 1'23''45 in the longer form.
 */
#include "core/kits/game_utils.h"

#include <fmt/format.h>

namespace racer::core {

std::string GameUtils::TimeFormatToMin(std::int64_t milliseconds) {
  const std::int64_t seconds = milliseconds / 1000;
  return fmt::format("{}'{:02}''", seconds / 60, seconds % 60);
}

std::string GameUtils::TimeFormatToSeconds(std::int64_t totalMilliseconds) {
  return fmt::format("{}{:02}", TimeFormatToMin(totalMilliseconds), totalMilliseconds % 1000 / 10);
}

}  // namespace racer::core
