#pragma once

#include "proto/battle_response.pb.h"

namespace racer::race {

class AthleteUnitMono;

// Updates the widgets over an athlete's head from each frame.
class UnitTips {
 public:
  void UpdateTraitToast(const response::UnitState& unitState, AthleteUnitMono& mono);
  void UpdatePlayerSlider(const response::UnitState& unitState, AthleteUnitMono& mono);

 private:
  int curFrame = -1;  // frames since the trait was active; -1: hidden
};

}  // namespace racer::race
