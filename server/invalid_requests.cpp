/*
 * Writes warnings to the log, at most 20 a minute from each thread.
 */
#include "server/invalid_requests.h"

#include <fmt/core.h>

#include "engine/base/log.h"
#include "server/timers.h"

namespace racer::server {

void LogInvalidRequest(std::string_view what, std::string_view words) {
  constexpr int LinesAMinute = 20;
  constexpr std::size_t Longest = 60;
  thread_local std::int64_t minute = 0;
  thread_local int lines = 0;
  // The exchange stores the current minute and returns the previous one, so the count restarts
  // with the first call in a new minute.
  if (std::exchange(minute, Timers::Now() / Minute) != Timers::Now() / Minute) lines = 0;
  if (++lines > LinesAMinute) return;
  engine::LogWarning(words.empty() ? std::string(what)
                                   : fmt::format("{}: {:?}", what, words.substr(0, Longest)));
  if (lines == LinesAMinute)
    engine::LogWarning("Further invalid requests in this minute are not logged");
}

}  // namespace racer::server
