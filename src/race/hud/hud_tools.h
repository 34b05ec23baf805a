#pragma once

#include "engine/text/icon.h"
#include "engine/tween/ease.h"

// Small things that several parts of the HUD share.
namespace racer::race {

// A value on its way to what the latest frame says. Frames come ten times a second for many bars:
// unlike a tween, this needs no memory of its own for each.
class Glide {
 public:
  void Start(float newFrom, float newTo, float newSeconds) {
    from = newFrom, to = newTo, seconds = newSeconds;
    passed = 0;
    isMoving = true;
  }
  // False when it has arrived before.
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

// 0 when there is nothing to divide by.
inline float GetRatio(double part, double whole) {
  return whole > 0 ? static_cast<float>(part / whole) : 0;
}

// The athlete's head in its skin; skins without a picture of their own show the species, and one
// that nobody knows leaves the icon as it is.
void ShowAthleteHead(engine::Icon& icon, int modelId, int skinId);

}  // namespace racer::race
