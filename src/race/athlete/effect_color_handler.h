/*
 * Declares a tint that a model carries one at a time, ended by its own timer or by a reset.
 */
#pragma once

#include "engine/math/math.h"
#include "engine/task/task.h"

namespace racer::race {

class AthleteRunner;

// Tints an athlete's model for a while.
class EffectColorHandler {
 public:
  explicit EffectColorHandler(AthleteRunner& runBase) : RunBase(runBase) {}

  void ChangeColor(const engine::Color& color, float seconds);
  void ResetAllColor();

 private:
  void SetColor(const engine::Color& color);
  engine::Task<> CountDown(float seconds);

  AthleteRunner& RunBase;
  bool isTinted = false;
  // The pending CountDown task, or 0 if there is none.
  engine::TaskId countdown = 0;
};

}  // namespace racer::race
