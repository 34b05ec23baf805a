#pragma once

#include "engine/base/ordered_map.h"
#include "engine/tween/tween.h"

namespace racer::race {

class AthleteRunner;

// Spins an athlete's model when it attacks, is hit or slides.
class OperateHandler {
 public:
  explicit OperateHandler(AthleteRunner& runBase) : RunBase(runBase) {}

  void OperateToAttack();
  void OperateBeAttack();
  void OperateToSlide();
  void OperateToSlideEnd();
  void OperateToAcc();  // called when the player blows the whistle
  void StopAllOperate();

 private:
  enum class Spin { Attack, Slide, BeHit };

  // Starts one full turn. Replaces a spin of the same kind.
  engine::Tween& AddTwenner(Spin kind, float seconds, engine::Ease ease);
  void KillTwenner(Spin kind);
  void ResetRotate();  // does nothing while a spin is running

  AthleteRunner& RunBase;
  engine::OrderedMap<Spin, engine::Tween> tweenerDict;
};

}  // namespace racer::race
