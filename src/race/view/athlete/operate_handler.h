#pragma once

#include <string>

#include "engine/base/ordered_map.h"
#include "engine/tween/tween.h"

namespace racer::race {

class SoldierRunBase;

// Spins an athlete's model for what is done by it and to it.
class OperateHandler {
 public:
  explicit OperateHandler(SoldierRunBase& runBase) : RunBase(runBase) {}

  void OperateToAttack();
  void OperateBeAttack();
  void OperateToSlide();
  void OperateToSlideEnd();
  void OperateToAcc();  // the player blows the whistle
  void StopAllOperate();

 private:
  SoldierRunBase& RunBase;
  engine::OrderedMap<std::string, engine::Tween> tweenerDict;
};

}  // namespace racer::race
