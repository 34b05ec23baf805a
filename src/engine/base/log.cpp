#include "engine/base/log.h"

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include <mutex>

#include "engine/base/crash_report.h"

namespace racer::engine {
namespace {

std::mutex listenerMutex;

LogListener& Listener() {
  static LogListener listener;
  return listener;
}

}  // namespace

void Log(LogLevel level, std::string_view text) {
  static constexpr spdlog::level::level_enum levels[] = {spdlog::level::info, spdlog::level::warn,
                                                         spdlog::level::err};
  static spdlog::logger& console =
      *new spdlog::logger("", std::make_shared<spdlog::sinks::stderr_color_sink_mt>());
  console.log(levels[static_cast<int>(level)], "{}", text);
  const std::lock_guard lock(listenerMutex);
  CrashReport::AddLine(text);
  if (Listener()) Listener()(level, text);
}

LogListener SetLogListener(LogListener listener) {
  const std::lock_guard lock(listenerMutex);
  return std::exchange(Listener(), std::move(listener));
}

}  // namespace racer::engine
