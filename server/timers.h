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
  std::multimap<std::int64_t, Action> actions;  // by their time in milliseconds
};

}  // namespace racer::server
