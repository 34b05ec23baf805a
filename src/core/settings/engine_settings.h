#pragma once

#include "core/settings/game_options.h"

namespace racer::core {

// Sets the rendering quality.
class EngineQualitySettings {
 public:
  // Applies the stored level or, at the first start, a level that suits the device.
  static void Setup();
  static void SetPerformance(CustomPerformanceLevel level);
  // Memory is in megabytes.
  static CustomPerformanceLevel GetCustomPerformanceLevel(int processorCount, int graphicsMemory,
                                                          int systemMemory);
};

// The launcher's first step.
class GlobalEngineSettings {
 public:
  static void Setup() { EngineQualitySettings::Setup(); }
};

}  // namespace racer::core
