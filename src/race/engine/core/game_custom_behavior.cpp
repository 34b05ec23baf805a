// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/core/game_custom_behavior.h"

namespace racer::race {

// Finishes a unit without an animation: the three animation hooks leave the unit as it is, and
// RunDistance returns 0 whatever the athlete's data says.
void DefaultUnitFinishAnim::UnitFinishAnim(const AthleteUnitFullData& data,
                                           engine::Vector3 endDirection) {}
float DefaultUnitFinishAnim::RunDistance(const AthleteUnitFullData& data) { return {}; }
void DefaultUnitFinishAnim::RunComplete(const AthleteUnitFullData& data) {}
void DefaultUnitFinishAnim::RunCompleteAnim(const AthleteUnitFullData& data) {}

}  // namespace racer::race
