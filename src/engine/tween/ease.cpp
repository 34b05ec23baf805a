#include "engine/tween/ease.h"

#include "engine/math/math.h"

namespace racer::engine {
namespace {

// A family of easings, defined by its In form from 0 to 1. The Out and InOut forms mirror it.
using Course = float (*)(float t, float overshoot);

float Power(float t, int exponent) {
  float result = t;
  while (--exponent > 0) result *= t;
  return result;
}

float Bounce(float t) {
  // Computes the Out form and mirrors it. The Out form is the path of a ball that falls and
  // bounces. Each bounce is half as long as the one before it.
  t = 1 - t;
  constexpr float scale = 7.5625f, length = 2.75f;
  for (const auto& [end, middle, height] : std::initializer_list<std::array<float, 3>>{
           {1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {length, 2.625f, 0.984375f}}) {
    if (t < end / length) return 1 - (scale * Power(t - middle / length, 2) + height);
  }
  return 0;
}

constexpr Course courses[] = {
    [](float t, float) { return 1 - std::cos(t * Pi / 2); },
    [](float t, float) { return Power(t, 2); },
    [](float t, float) { return Power(t, 3); },
    [](float t, float) { return Power(t, 4); },
    [](float t, float) { return Power(t, 5); },
    [](float t, float) { return std::exp2(10 * (t - 1)); },
    [](float t, float) { return 1 - std::sqrt(1 - t * t); },
    [](float t, float) {
      constexpr float period = 0.3f;
      return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * Pi / period);
    },
    [](float t, float overshoot) { return t * t * ((overshoot + 1) * t - overshoot); },
    [](float t, float) { return Bounce(t); },
};

}  // namespace

float Evaluate(Ease ease, float fraction, float overshoot) {
  if (fraction <= 0) return 0;
  if (fraction >= 1) return 1;
  if (ease == Ease::Linear) return fraction;
  if (ease == Ease::OutQuad) return fraction * (2 - fraction);  // a shortcut for most tweens
  const int index = static_cast<int>(ease) - 1;
  const Course course = courses[index / 3];
  switch (index % 3) {
    case 0:
      return course(fraction, overshoot);
    case 1:
      return 1 - course(1 - fraction, overshoot);
    default:
      // Each half is shorter, so its overshoot must be larger to look the same.
      overshoot *= 1.525f;
      return fraction < 0.5f ? course(2 * fraction, overshoot) / 2
                             : 1 - course(2 - 2 * fraction, overshoot) / 2;
  }
}

}  // namespace racer::engine
