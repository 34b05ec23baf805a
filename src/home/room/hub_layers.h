#pragma once

#include <cstdint>

namespace racer::home {

// Colliders of the living room, by the object layers on which its templates put them.
struct HubLayers {
  static constexpr std::uint32_t Ground = 1u << 20;
  static constexpr std::uint32_t Furniture = 1u << 21;  // and walls
  static constexpr std::uint32_t Athletes = 1u << 22;
  static constexpr std::uint32_t Signs = 1u << 26;
  static constexpr std::uint32_t Interact = Furniture | Athletes | Signs;  // what taps find
};

}  // namespace racer::home
