// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/units/unit_operate.h"

namespace racer::race {

// Starts and stops no operation effects: both calls return without reading the state or changing
// the athlete.
void UnitOperate::UpdateOperateEffect(const response::SkillAndBuffState& effectState,
                                      const AthleteUnitFullData& fullData) {}
void UnitOperate::StopAllOperate() {}

}  // namespace racer::race
