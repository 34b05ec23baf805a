#pragma once

#include "engine/math/math.h"
#include "engine/tween/ease.h"

namespace racer::race {

// Who leads is filmed from further away, so that those at his heels are in the picture with him.
class LeadView {
 public:
  // By how much the camera's distance has grown.
  float Update(bool leads, float seconds) {
    constexpr float Furthest = 1.4f, FlightSeconds = 2;
    const float step = seconds / FlightSeconds;
    way = engine::Clamp01(way + (leads ? step : -step));
    return engine::Lerp(1, Furthest, engine::Evaluate(engine::Ease::InOutSine, way));
  }

 private:
  float way = 0;
};

}  // namespace racer::race
