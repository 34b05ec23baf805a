#pragma once

namespace racer::race {

// The effects of temporary boosts and penalties.
struct GameEffectName {
  static constexpr char SpeedUpEffect[] = "speed_up_effect";
  static constexpr char SpeedDownEffect[] = "speed_down_effect";
  static constexpr char AccelerationUpEffect[] = "acceleration_up_effect";
  static constexpr char AccelerationDownEffect[] = "acceleration_down_effect";
  static constexpr char StaminaUpEffect[] = "stamina_up_effect";
};

}  // namespace racer::race
