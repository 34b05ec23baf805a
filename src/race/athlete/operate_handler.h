#pragma once

#include "engine/base/ordered_map.h"
#include "engine/tween/tween.h"

namespace racer::race {

class AthleteRunner;

// Spins an athlete's model for what is done by it and to it.
class OperateHandler {
 public:
  explicit OperateHandler(AthleteRunner& runBase) : RunBase(runBase) {}

  void OperateToAttack();
  void OperateBeAttack();
  void OperateToSlide();
  void OperateToSlideEnd();
  void OperateToAcc();  // the player blows the whistle
  void StopAllOperate();

 private:
  enum class Spin { Attack, Slide, BeHit };

  // One turn; takes the place of another spin of its kind.
  engine::Tween& AddTwenner(Spin kind, float seconds, engine::Ease ease);
  void KillTwenner(Spin kind);
  void ResetRotate();  // once nothing spins any more

  AthleteRunner& RunBase;
  engine::OrderedMap<Spin, engine::Tween> tweenerDict;
};

}  // namespace racer::race
