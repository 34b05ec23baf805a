#pragma once

#include "engine/math/math.h"

namespace racer::engine {

// Authored colours are sRGB, light is added up in linear colour.
float ToLinear(float value);
float ToSrgb(float value);
inline Vector3 ToLinear(const Color& color) {
  return {ToLinear(color.r), ToLinear(color.g), ToLinear(color.b)};
}
inline Color ToSrgb(Vector3 linear, float alpha = 1) {
  return {ToSrgb(linear.r), ToSrgb(linear.g), ToSrgb(linear.b), alpha};
}

}  // namespace racer::engine
