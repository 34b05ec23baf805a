#pragma once

#include "race/engine/battle/unit_states.h"
#include "race/engine/core/core_data.h"

namespace racer::race {

// The root of the race's HUD. The frame engine calls it, in this order.
class AnimalsRunUIContent : public engine::Component {
 public:
  void SetUp(AthleteCoreData& coreData);
  void ShowSliderProgressDetail();
  void UpdateRunCampAnimalsTip(const UnitDistances& distances);  // each applied frame …
  void UpdateFrameEntity(const UnitStateMap& unitStateMap);      // … and then
  void UpdateRankSlideLerp();                                    // each rendered frame
  void OnReachFinish(const AthleteUnitFullData& fullData);
  void OnStopGame();
};

}  // namespace racer::race
