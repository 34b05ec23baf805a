#pragma once

#include <cstdint>

// Used by both the game and the server, so that players are charged what they are shown.
namespace racer::roster {

// A percentage of a number of items, rounded down.
constexpr std::int32_t TakePercent(std::int32_t percent, std::int32_t count) {
  const float factor = 0.01f * static_cast<float>(percent);
  return static_cast<std::int32_t>(factor * static_cast<float>(count));
}

// The chance of a new star, in percent. It is certain from `requiredPoints` on.
constexpr std::int32_t GetStarRate(std::int64_t points, std::int32_t requiredPoints) {
  if (points <= 0) return 0;
  if (points >= requiredPoints) return 100;
  return static_cast<std::int32_t>(static_cast<float>(points) / static_cast<float>(requiredPoints) *
                                   100);
}

}  // namespace racer::roster
