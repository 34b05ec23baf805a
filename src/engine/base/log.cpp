#include "engine/base/log.h"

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
  spdlog::log(levels[static_cast<int>(level)], "{}", text);
  const std::lock_guard lock(listenerMutex);
  CrashReport::AddLine(text);
  if (Listener()) Listener()(level, text);
}

LogListener SetLogListener(LogListener listener) {
  const std::lock_guard lock(listenerMutex);
  return std::exchange(Listener(), std::move(listener));
}

}  // namespace racer::engine
