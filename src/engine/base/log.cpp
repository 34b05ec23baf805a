/*
 * Sends each line to the console and the crash report unless it repeats a recent one, and to the
 * listener in either case. One mutex guards the listener, the memory of recent lines and the calls
 * to CrashReport.
 */
#include "engine/base/log.h"

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include <atomic>
#include <chrono>
#include <map>
#include <mutex>

#include "engine/base/console_mute.h"
#include "engine/base/crash_report.h"

namespace racer::engine {
namespace {

std::mutex listenerMutex;

LogListener& Listener() {
  static LogListener listener;
  return listener;
}

std::atomic<bool> isHidden = false;

// Whether the line was logged within the last second. Such lines are dropped, because a failure in
// every frame would fill the disk and the crash report.
bool IsRepeated(std::string_view text) {
  using Clock = std::chrono::steady_clock;
  // Never freed, so that destructors of static objects can still log at exit.
  static auto& said = *new std::map<std::string, Clock::time_point, std::less<>>();
  const Clock::time_point now = Clock::now();
  std::erase_if(said,
                [&](const auto& line) { return now - line.second > std::chrono::seconds(1); });
  // A repeat does not renew the time: a line logged at 0 s is dropped at 0.5 s and logged again at
  // 1.1 s.
  return !said.emplace(text, now).second;
}

}  // namespace

ConsoleMute::ConsoleMute() { isHidden = true; }
ConsoleMute::~ConsoleMute() { isHidden = false; }

void Log(LogLevel level, std::string_view text) {
  static constexpr spdlog::level::level_enum levels[] = {spdlog::level::info, spdlog::level::warn,
                                                         spdlog::level::err};
  static spdlog::logger& console =
      *new spdlog::logger("", std::make_shared<spdlog::sinks::stderr_color_sink_mt>());
  const std::lock_guard lock(listenerMutex);
  if (!IsRepeated(text)) {
    if (!isHidden) console.log(levels[static_cast<int>(level)], "{}", text);
    CrashReport::AddLine(text);
  }
  // Runs under the lock, so a listener must not call Log or SetLogListener.
  if (Listener()) Listener()(level, text);
}

LogListener SetLogListener(LogListener listener) {
  const std::lock_guard lock(listenerMutex);
  return std::exchange(Listener(), std::move(listener));
}

}  // namespace racer::engine
