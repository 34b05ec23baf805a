#pragma once

#include <functional>
#include <string_view>

namespace racer::engine {

enum class LogLevel { Info, Warning, Error };

// Logs one line, from any thread. Never pass tokens or passwords, nor URLs that contain them.
void Log(LogLevel level, std::string_view text);
inline void LogInfo(std::string_view text) { Log(LogLevel::Info, text); }
inline void LogWarning(std::string_view text) { Log(LogLevel::Warning, text); }
inline void LogError(std::string_view text) { Log(LogLevel::Error, text); }

// Receives every log line, for tests. SetLogListener returns the previous listener.
using LogListener = std::function<void(LogLevel level, std::string_view text)>;
LogListener SetLogListener(LogListener listener);

}  // namespace racer::engine
