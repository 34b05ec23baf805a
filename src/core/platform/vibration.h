#pragma once

#include <cstdint>

namespace racer::core {

enum class ImpactStyle { Heavy = 0, Medium = 1, Light = 2, Rigid = 3, Soft = 4 };

// Vibrates the device unless the player has switched that off. The style is ignored on this
// platform.
class PlatformVibration {
 public:
  static void Vibrate(std::int64_t milliseconds, ImpactStyle) { VibrateAndroid(milliseconds); }
  static void VibrateAndroid(std::int64_t milliseconds);
  static void VibrateIOS(ImpactStyle) {}
};

}  // namespace racer::core
