/*
 * Draws uniformly distributed numbers and points from one Mersenne Twister per generator; each
 * draw advances it, so repeatable results need the same order of calls as well as the same seed.
 */
#include "engine/math/random.h"

namespace racer::engine {

Random& Random::Shared() {
  static Random random;
  return random;
}

int Random::Range(int lower, int upperExcluded) {
  if (upperExcluded <= lower) return lower;
  return std::uniform_int_distribution<int>(lower, upperExcluded - 1)(source);
}

float Random::Range(float lower, float upper) {
  return lower + (upper - lower) * std::uniform_real_distribution<float>(0, 1)(source);
}

Vector2 Random::InsideUnitCircle() {
  const float angle = Range(0.0f, 2 * Pi);
  // Area grows with the square of the radius. Without the root, points would crowd at the center.
  return std::sqrt(Value()) * Vector2(std::cos(angle), std::sin(angle));
}

Vector3 Random::InsideUnitSphere() {
  // Equal slices of height have equal area on a sphere, so a uniform z spreads the directions
  // evenly. The cube root does the same for the volume.
  const float z = Range(-1.0f, 1.0f), angle = Range(0.0f, 2 * Pi), ring = std::sqrt(1 - z * z);
  return std::cbrt(Value()) * Vector3(ring * std::cos(angle), ring * std::sin(angle), z);
}

}  // namespace racer::engine
