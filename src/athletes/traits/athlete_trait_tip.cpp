// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "athletes/traits/athlete_trait_tip.h"

namespace racer::athletes {

void AthleteTraitTip::Setup() {}
void AthleteTraitTip::SetTrait(int traitType) {}
void AthleteTraitTip::ShowTrait() {}
void AthleteTraitTip::HideTrait() {}

}  // namespace racer::athletes
