#pragma once

#include <cstdint>
#include <random>

#include "engine/math/math.h"

namespace racer::engine {

// A random number generator. Use Shared() unless you need repeatable results from a seed.
class Random {
 public:
  explicit Random(std::uint64_t seed = std::random_device()()) : source(seed) {}
  static Random& Shared();

  int Range(int lower, int upperExcluded);  // returns `lower` if the range is empty
  float Range(float lower, float upper);
  float Value() { return Range(0.0f, 1.0f); }  // 0 to 1
  Vector2 InsideUnitCircle();
  Vector3 InsideUnitSphere();

 private:
  std::mt19937_64 source;
};

}  // namespace racer::engine
