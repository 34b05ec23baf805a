#pragma once

#include <boost/describe/enum.hpp>

namespace racer::engine {

// How a tween moves between its ends: In begins slowly, Out ends slowly, InOut both.
enum class Ease {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InElastic,
  OutElastic,
  InOutElastic,
  InBack,
  OutBack,
  InOutBack,
  InBounce,
  OutBounce,
  InOutBounce
};
BOOST_DESCRIBE_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic,
                    OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint,
                    InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InElastic,
                    OutElastic, InOutElastic, InBack, OutBack, InOutBack, InBounce, OutBounce,
                    InOutBounce)

// Where no easing is named.
inline constexpr Ease DefaultEase = Ease::OutQuad;
// Goes about a tenth too far; only the Back easings use it.
inline constexpr float DefaultOvershoot = 1.70158f;

// The way covered at a fraction of the time: 0 at 0 and 1 at 1, both exactly.
float Evaluate(Ease ease, float fraction, float overshoot = DefaultOvershoot);

}  // namespace racer::engine
