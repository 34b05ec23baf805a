#pragma once

#include <functional>
#include <string_view>

namespace racer::engine {

enum class LogLevel { Info, Warning, Error };

// The engine's log: one line a call, from any thread. Never pass tokens, passwords or URLs with
// them.
void Log(LogLevel level, std::string_view text);
inline void LogInfo(std::string_view text) { Log(LogLevel::Info, text); }
inline void LogWarning(std::string_view text) { Log(LogLevel::Warning, text); }
inline void LogError(std::string_view text) { Log(LogLevel::Error, text); }

// Hears every line beside the console; tests read the log through it. Returns the earlier listener.
using LogListener = std::function<void(LogLevel level, std::string_view text)>;
LogListener SetLogListener(LogListener listener);

}  // namespace racer::engine
