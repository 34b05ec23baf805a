#pragma once

#include "engine/tween/tween.h"
#include "proto/battle_response.pb.h"

namespace racer::race {

struct AthleteUnitFullData;

// The whistle of the player's athlete as it is heard and seen.
class UnitOperate {
 public:
  ~UnitOperate() { soundAni.Kill(); }

  void UpdateOperateEffect(const response::SkillAndBuffState& effectState,
                           const AthleteUnitFullData& fullData);
  // What is seen of it: trail and sweat.
  void OnOperate(bool inOperate, const AthleteUnitFullData& fullData);
  void StopAllOperate();

 private:
  void ControlSoundEffect(bool inOperate);
  void SetTrailEffect(bool inOperate, const AthleteUnitFullData& fullData);
  static void SetSweatEffect(bool inOperate, const AthleteUnitFullData& fullData);

  engine::Tween soundAni;
  bool playerTrail = false;
};

}  // namespace racer::race
