// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/units/head_widgets.h"

namespace racer::race {

// Leaves the power display and the skill bar as they are: calls to show, animate, hide or count
// down return without storing or drawing anything.
void AthletePowerTip::ShowPower(int power, int powerLv, float scale) {}
void AthletePowerTip::ShowPowerAnim() {}
void AthletePowerTip::HidePower(bool immediately) {}
void AthleteSkillSliderTip::Setup() {}
void AthleteSkillSliderTip::SetTimeDown(int times, int exTimes) {}
void AthleteSkillSliderTip::ShowPlayerSlider(float progress) {}
void AthleteSkillSliderTip::HidePlayerSlider() {}

}  // namespace racer::race
