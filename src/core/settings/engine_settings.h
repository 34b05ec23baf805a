#pragma once

#include "core/settings/game_options.h"

namespace racer::core {

// Chooses how much the engine draws. Numbers and dates never follow the machine's language in this
// code base, so there is no culture to set up.
class EngineQualitySettings {
 public:
  // The stored level; at the first start the one that suits the machine.
  static void Setup();
  static void SetPerformance(CustomPerformanceLevel level);
  // Memory in megabytes.
  static CustomPerformanceLevel GetCustomPerformanceLevel(int processorCount, int graphicsMemory,
                                                          int systemMemory);
};

// The launcher's first step.
class GlobalEngineSettings {
 public:
  static void Setup() { EngineQualitySettings::Setup(); }
};

}  // namespace racer::core
