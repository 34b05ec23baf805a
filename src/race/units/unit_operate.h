#pragma once

#include "engine/tween/tween.h"
#include "proto/battle_response.pb.h"

namespace racer::race {

struct AthleteUnitFullData;

// Shows the effect of the whistle on the tracked athlete, with sound, trail, sweat and camera.
class UnitOperate {
 public:
  ~UnitOperate() { soundAni.Kill(); }

  void UpdateOperateEffect(const response::SkillAndBuffState& effectState,
                           const AthleteUnitFullData& fullData);
  // Shows or hides trail and sweat.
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
