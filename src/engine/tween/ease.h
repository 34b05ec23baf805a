#pragma once

#include <boost/describe/enum.hpp>

namespace racer::engine {

// In starts slowly, Out ends slowly, InOut does both.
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

// Used if no easing is set.
inline constexpr Ease DefaultEase = Ease::OutQuad;
// Overshoots the end by about a tenth. Only the Back easings use it.
inline constexpr float DefaultOvershoot = 1.70158f;

// Returns the progress after a fraction of the time. Exactly 0 at 0, and 1 at 1.
float Evaluate(Ease ease, float fraction, float overshoot = DefaultOvershoot);

}  // namespace racer::engine
