#pragma once

#include "engine/math/math.h"

namespace racer::race {

class SoldierRunBase;

// Tints an athlete's model for a while.
class EffectColorHandler {
 public:
  explicit EffectColorHandler(SoldierRunBase& runBase) : RunBase(runBase) {}

  void ChangeColor(const engine::Color& color, float seconds);
  void ResetAllColor();

 private:
  SoldierRunBase& RunBase;
};

}  // namespace racer::race
