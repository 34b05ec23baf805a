#pragma once

namespace racer::core {

// Global constants, mostly factors for composite ids and for fractions that are sent as integers.
struct GameConfig {
  static constexpr int INT_HUNDRED = 100;  // item id = number × 100 + main type
  static constexpr int INT_THOUSAND = 1000;
  static constexpr int INT_TEN_THOUSAND = 10000;
  static constexpr float FLOAT_TEN_THOUSAND = 10000.0f;
  static constexpr float FACTOR_HUNDRED = 0.01f;
  static constexpr float FACTOR_THOUSAND = 0.001f;
  // The game relaunches when it returns after this many seconds in the background.
  static constexpr int AutoReLaunchTime = 120;
};

}  // namespace racer::core
