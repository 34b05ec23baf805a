#pragma once

#include <cstdint>
#include <functional>
#include <map>

namespace racer::server {

// In seconds.
constexpr std::int64_t Minute = 60, Hour = 60 * Minute, Day = 24 * Hour, Week = 7 * Day;

// The server's clock and timers. Timers do not persist across restarts: if a feature needs that, it
// must store the time and set the timer again at the start.
class Timers {
 public:
  using Action = std::function<void()>;

  static std::int64_t Now();  // seconds since 1970
  void After(double seconds, Action action);
  // Runs the action every `seconds`, first after one interval.
  void Every(double seconds, Action action);
  // Runs the actions that are due. Called ten times a second.
  void Advance();

 private:
  // By the time when they are due, in seconds since the program's start. Setting the system clock
  // does not change it.
  std::multimap<double, Action> actions;
};

}  // namespace racer::server
