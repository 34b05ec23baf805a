/*
 * Chooses a performance level and turns it into rendering settings. Setup stores the level that it
 * applies, so the device is only measured while the stored level is None.
 */
#include "core/settings/engine_settings.h"

#include "engine/host/device.h"
#include "engine/loop/engine.h"
#include "engine/render/light.h"

namespace racer::core {

using Level = CustomPerformanceLevel;

void EngineQualitySettings::Setup() {
  Level level = GameOptions::Instance().GetPerformanceLevel();
  if (level == Level::None) {
    level = GetCustomPerformanceLevel(engine::Device::GetProcessorCount(),
                                      engine::Device::GetGraphicsMemory(),
                                      engine::Device::GetSystemMemory());
  }
  GameOptions::Instance().SetPerformanceLevel(level);
  SetPerformance(level);
}

void EngineQualitySettings::SetPerformance(Level level) {
  // The comparisons rely on the levels being in ascending order. Medium, for example, gets quality
  // level 2 but only half the shadow width.
  engine::Engine::Instance().SetQualityLevel(level > Level::Low ? 2 : 0);
  engine::SetShadowWidth(level > Level::Medium ? engine::MaxShadowWidth
                                               : engine::MaxShadowWidth / 2);
  engine::Engine::Instance().SetTargetFrameRate(60);
}

Level EngineQualitySettings::GetCustomPerformanceLevel(int processorCount, int graphicsMemory,
                                                       int systemMemory) {
  // One low value is enough for Low, while High needs both memory sizes. With 8 processors, 8000
  // MB of system memory and 4000 MB of graphics memory, the result is Medium.
  if (processorCount < 5 || systemMemory < 4000 || graphicsMemory < 2000) return Level::Low;
  return graphicsMemory >= 6000 && systemMemory >= 8000 ? Level::High : Level::Medium;
}

}  // namespace racer::core
