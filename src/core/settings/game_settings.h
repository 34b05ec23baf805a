#pragma once

namespace racer::core {

struct GameSettings {
  // Enables the game's log and disables login reports. Set it before the game starts.
  static inline bool DebugMode = false;
};

}  // namespace racer::core
