#pragma once

#include "net/config/boot_config_manager.h"

namespace racer::race {

// Where the player steers to between two frames. No race lets players steer, so it is off and no
// frame takes anything from it.
class MovePrediction {
 public:
  void Setup() { bound = static_cast<float>(net::BootConfigManager::Map->TrackWidth) / 2; }
  // To the left below 0, to the right above it.
  void SetOperateInfo(float lateral) { lateralInput = std::clamp(lateral, -bound, bound); }
  float GetLateralInput() const { return lateralInput; }
  bool IsEnabled() const { return false; }

 private:
  float bound = 0, lateralInput = 0;
};

}  // namespace racer::race
