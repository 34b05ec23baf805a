#pragma once

#include "proto/battle_response.pb.h"

namespace racer::race {

class AthleteUnitMono;

// Drives the widgets over one athlete's head, frame by frame.
class UnitTips {
 public:
  void UpdateTraitToast(const response::UnitState& unitState, AthleteUnitMono& mono);
  void UpdatePlayerSlider(const response::UnitState& unitState, AthleteUnitMono& mono);

 private:
  int curFrame = -1;  // since the trait badge was last asked for
};

}  // namespace racer::race
