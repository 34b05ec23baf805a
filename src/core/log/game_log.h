#pragma once

#include <string>
#include <string_view>

#include "engine/base/singleton.h"

namespace racer::core {

enum class LogOrigin { Game = 0, Socket = 1, Battle = 2 };
enum class LogType { Error = 0, Warning = 2, Log = 3 };

struct GameLogData {
  LogType Type = LogType::Log;
  LogOrigin Origin = LogOrigin::Game;
  std::string Content;
};

// Writes colored diagnostic lines of the game to the engine's log. Does nothing unless the game
// runs in debug mode.
class GameLogManager : public engine::Singleton<GameLogManager> {
 public:
  void SetEnable(bool enable) { LogEnable = enable; }
  bool IsLogEnable() const { return LogEnable; }

  void Log(std::string_view content, LogType type = LogType::Log,
           LogOrigin origin = LogOrigin::Game) const {
    if (LogEnable) Log(GameLogData{type, origin, std::string(content)});
  }
  void Log(const GameLogData& data) const;

 private:
  bool LogEnable = false;
};

}  // namespace racer::core
