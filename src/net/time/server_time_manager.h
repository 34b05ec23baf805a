#pragma once

#include <chrono>
#include <cstdint>
#include <string>

namespace racer::net {

// The server's clock. It is synchronized over the main socket and does not change with the device's
// clock. Before the first synchronization it is the device's clock. Thread-safe.
class ServerTimeManager {
 public:
  // `time` is in Unix seconds; 0 or less returns to the device's clock.
  static void OnTimestampSynced(std::int64_t time);
  // An empty text counts as 0. Throws std::invalid_argument if the text is not a whole number.
  static void OnTimestampSynced(const std::string& time);

  // Returns Unix seconds, one second ahead of the time that the server sent.
  static std::int32_t GetServerTimestamp();
  // Date and time nine hours ahead of UTC or, before the first synchronization, in the device's
  // time zone.
  static std::chrono::local_seconds GetServerTime();
};

}  // namespace racer::net
