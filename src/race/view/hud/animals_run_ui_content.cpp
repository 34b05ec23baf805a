// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/hud/animals_run_ui_content.h"

namespace racer::race {

// Takes the HUD calls of the frame engine and returns from each at once: it reads nothing from the
// core data, the distances or the unit states and keeps no state between frames.
void AnimalsRunUIContent::SetUp(AthleteCoreData& coreData) {}
void AnimalsRunUIContent::ShowSliderProgressDetail() {}
void AnimalsRunUIContent::UpdateRunCampAnimalsTip(const UnitDistances& distances) {}
void AnimalsRunUIContent::UpdateFrameEntity(const UnitStateMap& unitStateMap) {}
void AnimalsRunUIContent::UpdateRankSlideLerp() {}
void AnimalsRunUIContent::OnReachFinish(const AthleteUnitFullData& fullData) {}
void AnimalsRunUIContent::OnStopGame() {}

}  // namespace racer::race
