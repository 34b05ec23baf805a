#include "engine/base/log.h"

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include <atomic>
#include <mutex>

#include "engine/base/crash_report.h"
#include "engine/base/log_console.h"

namespace racer::engine {
namespace {

std::mutex listenerMutex;

LogListener& Listener() {
  static LogListener listener;
  return listener;
}

std::atomic<bool> isHidden = false;

}  // namespace

HiddenLog::HiddenLog() { isHidden = true; }
HiddenLog::~HiddenLog() { isHidden = false; }

void Log(LogLevel level, std::string_view text) {
  static constexpr spdlog::level::level_enum levels[] = {spdlog::level::info, spdlog::level::warn,
                                                         spdlog::level::err};
  static spdlog::logger& console =
      *new spdlog::logger("", std::make_shared<spdlog::sinks::stderr_color_sink_mt>());
  if (!isHidden) console.log(levels[static_cast<int>(level)], "{}", text);
  const std::lock_guard lock(listenerMutex);
  CrashReport::AddLine(text);
  if (Listener()) Listener()(level, text);
}

LogListener SetLogListener(LogListener listener) {
  const std::lock_guard lock(listenerMutex);
  return std::exchange(Listener(), std::move(listener));
}

}  // namespace racer::engine
