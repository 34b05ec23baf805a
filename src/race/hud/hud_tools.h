#pragma once

#include "engine/text/icon.h"
#include "engine/tween/ease.h"

// Helpers that several parts of the HUD share.
namespace racer::race {

// Moves a value smoothly to the value of the latest frame. Used instead of a tween because it
// allocates no memory, and many bars are updated ten times a second.
class SmoothedValue {
 public:
  void Start(float newFrom, float newTo, float newSeconds) {
    from = newFrom, to = newTo, seconds = newSeconds;
    passed = 0;
    isMoving = true;
  }
  // Returns false if the value had already arrived.
  bool Advance(float delta) {
    if (!isMoving) return false;
    passed += delta;
    isMoving = passed < seconds;
    return true;
  }
  float Get() const {
    return isMoving ? from + (to - from) * Evaluate(engine::DefaultEase, passed / seconds) : to;
  }
  float GetTarget() const { return to; }

 private:
  float from = 0, to = 0, seconds = 0, passed = 0;
  bool isMoving = false;
};

// Returns 0 if `whole` is 0.
inline float GetRatio(double part, double whole) {
  return whole > 0 ? static_cast<float>(part / whole) : 0;
}

// Shows the portrait of the athlete's skin or, if it has none, of its species. Leaves the icon
// unchanged if neither portrait exists. For a unit of this race, the portrait wears the unit's
// clothes.
void ShowAthleteHead(engine::Icon& icon, int modelId, int skinId, int unitId = -1);

}  // namespace racer::race
