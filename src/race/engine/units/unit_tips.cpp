// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/units/unit_tips.h"

namespace racer::race {

// Leaves an athlete's trait toast and skill slider as they are, whatever the unit state says.
void UnitTips::UpdateTraitToast(const response::UnitState& unitState, AthleteUnitMono& mono) {}
void UnitTips::UpdatePlayerSlider(const response::UnitState& unitState, AthleteUnitMono& mono) {}

}  // namespace racer::race
