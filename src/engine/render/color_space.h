#pragma once

#include "engine/math/math.h"

namespace racer::engine {

// Colors in assets are sRGB; lighting is computed in linear color space.
float ToLinear(float value);
float ToSrgb(float value);
inline Vector3 ToLinear(const Color& color) {
  return {ToLinear(color.r), ToLinear(color.g), ToLinear(color.b)};
}
inline Color ToSrgb(Vector3 linear, float alpha = 1) {
  return {ToSrgb(linear.r), ToSrgb(linear.g), ToSrgb(linear.b), alpha};
}

}  // namespace racer::engine
