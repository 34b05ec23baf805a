#pragma once

#include "net/config/boot_config_manager.h"

namespace racer::race {

// Predicts the player's steering between two frames. Disabled, because no race allows steering.
class MovePrediction {
 public:
  void Setup() { bound = static_cast<float>(net::BootConfigManager::Map->TrackWidth) / 2; }
  // Negative values steer left, positive ones right.
  void SetOperateInfo(float lateral) { lateralInput = std::clamp(lateral, -bound, bound); }
  float GetLateralInput() const { return lateralInput; }
  bool IsEnabled() const { return false; }

 private:
  float bound = 0, lateralInput = 0;
};

}  // namespace racer::race
