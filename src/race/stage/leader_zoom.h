#pragma once

#include "engine/math/math.h"
#include "engine/tween/ease.h"

namespace racer::race {

// Moves the camera back to keep close rivals visible.
class LeaderZoom {
 public:
  // Returns the factor for the camera's distance.
  float Update(bool isWide, float seconds) {
    constexpr float Furthest = 1.4f, FlightSeconds = 2;
    const float step = seconds / FlightSeconds;
    way = engine::Clamp01(way + (isWide ? step : -step));
    return engine::Lerp(1, Furthest, engine::Evaluate(engine::Ease::InOutSine, way));
  }

 private:
  float way = 0;
};

}  // namespace racer::race
