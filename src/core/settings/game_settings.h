#pragma once

namespace racer::core {

struct GameSettings {
  // Writes the game's log, and sends no login reports. Set it before the game starts.
  static inline bool DebugMode = false;
};

}  // namespace racer::core
