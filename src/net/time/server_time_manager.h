#pragma once

#include <chrono>
#include <cstdint>
#include <string>

namespace racer::net {

// The server's clock, told by the main socket and carried on by the real-time clock, so that
// changes of the device's clock do not move it. Before the first synchronisation it is the device's
// clock. For any thread.
class ServerTimeManager {
 public:
  // Unix seconds; 0 or less goes back to the device's clock.
  static void OnTimestampSynced(std::int64_t time);
  // Empty counts as 0; throws std::invalid_argument when the text is no whole number.
  static void OnTimestampSynced(const std::string& time);

  // Unix seconds, one ahead of what the server told.
  static std::int32_t GetServerTimestamp();
  // The date and time of a clock nine hours east of Greenwich; before the first synchronisation of
  // the device's own time zone.
  static std::chrono::local_seconds GetServerTime();
};

}  // namespace racer::net
