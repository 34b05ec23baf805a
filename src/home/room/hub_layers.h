#pragma once

#include <cstdint>

namespace racer::home {

// The layers of the living room's colliders, as set in its templates.
struct HubLayers {
  static constexpr std::uint32_t Ground = 1u << 20;
  static constexpr std::uint32_t Furniture = 1u << 21;  // includes walls
  static constexpr std::uint32_t Athletes = 1u << 22;
  static constexpr std::uint32_t Signs = 1u << 26;
  static constexpr std::uint32_t GiftSign = 1u << 27;  // opens the gifts by itself
  // What taps can hit.
  static constexpr std::uint32_t Interact = Furniture | Athletes | Signs | GiftSign;
};

}  // namespace racer::home
