#pragma once

#include "engine/math/math.h"

namespace racer::race {

// Keeps the camera close behind an athlete, but far enough away to show its closest rivals. All
// distances of the camera are factors on its normal distance.
class FollowDistance {
 public:
  struct View {
    float distance = 0;   // normal distance from the athlete, in meters
    float halfWidth = 0;  // half of the picture's width at a distance of one meter
    bool isStart = false, isLeading = false, isFinish = false;
  };

  // Called for each rival before Update. `way` is the rival's position relative to the athlete:
  // meters to the right and ahead.
  void Include(const View& view, engine::Vector2 way) {
    needed = std::max(needed, GetNeeded(view, way));
    if (view.isLeading && way.y < 0) toFollower = std::min(toFollower, -way.y);
  }

  float Update(float seconds) {
    constexpr float Furthest = 1.9f, SecondsOut = 0.6f, SecondsIn = 1.5f;
    // The controls on the screen would hide a rival close behind the leading athlete. If a rival is
    // within `Heels` meters, the factor therefore grows by `PerMeter` for each meter beyond
    // `Shown`.
    constexpr float Shown = 1.7f, Heels = 9, PerMeter = 0.25f;
    if (toFollower < Heels) needed = std::max(needed, 1 + (toFollower - Shown) * PerMeter);
    const float target = std::min(std::exchange(needed, 1.0f), Furthest);
    toFollower = Heels;
    if (!factor) return factor = target;
    return factor = engine::SmoothDamp(factor, target, speed,
                                       target > factor ? SecondsOut : SecondsIn, seconds);
  }

 private:
  // Returns the distance at which the picture is wide enough to show the rival.
  static float GetNeeded(const View& view, engine::Vector2 way) {
    constexpr float HalfBody = 0.4f, Beside = 2.4f, Behind = -2.5f, Ahead = 12,
                    FurthestAtStart = 1.6f;
    const float aside = std::abs(way.x);
    const float fitting = ((aside + HalfBody) / view.halfWidth - way.y) / view.distance;
    if (view.isStart) return std::min(fitting, FurthestAtStart);
    const bool isSeen = aside < Beside || (view.isFinish && way.y > -1);
    if (!isSeen || way.y > Ahead) return 1;
    // Rivals who fall behind lose their influence gradually.
    return engine::Lerp(1, fitting, engine::Clamp01(way.y - Behind));
  }

  float factor = 0, speed = 0;  // 0 before the first update
  float needed = 1, toFollower = 1000;
};

}  // namespace racer::race
