/*
 * Converts single channels by the standard sRGB curve, whose straight part near zero also takes
 * negative values, which pow cannot.
 */
#include "engine/render/color_space.h"

#include <cmath>

namespace racer::engine {

float ToLinear(float value) {
  return value <= 0.04045f ? value / 12.92f : std::pow((value + 0.055f) / 1.055f, 2.4f);
}

float ToSrgb(float value) {
  return value <= 0.0031308f ? value * 12.92f : 1.055f * std::pow(value, 1 / 2.4f) - 0.055f;
}

}  // namespace racer::engine
