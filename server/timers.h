#pragma once

#include <cstdint>
#include <functional>
#include <map>

namespace racer::server {

// In seconds.
constexpr std::int64_t Minute = 60, Hour = 60 * Minute, Day = 24 * Hour, Week = 7 * Day;

// The server's clock and what happens at its time. Nothing of it outlasts the server: whoever needs
// more keeps the moment and asks for it again at the start.
class Timers {
 public:
  using Action = std::function<void()>;

  static std::int64_t Now();  // seconds since 1970
  void After(double seconds, Action action);
  // From now on each time so many seconds have passed.
  void Every(double seconds, Action action);
  // The server does it ten times a second.
  void Advance();

 private:
  // By the seconds since the program's start: a device whose date is set anew goes on at once.
  std::multimap<double, Action> actions;
};

}  // namespace racer::server
