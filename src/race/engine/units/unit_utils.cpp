// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/units/unit_utils.h"

namespace racer::race {

// Gives default results for positions, names and tweens without looking at the arguments. ClampPos
// returns a default vector rather than the target, the two name functions return default strings,
// and the two animations return a default Tween without moving anything or calling `complete`.
engine::Vector3 UnitUtils::ClampPos(engine::Vector3 center, engine::Vector3 target,
                                    float offsetRange) {
  return {};
}
std::string UnitUtils::UnitName(CompetitionType battleType,
                                const response::AthleteInfo& athleteInfo,
                                const response::UserInfo& userInfo) {
  return {};
}
std::string UnitUtils::UnitAthleteName(const response::AthleteInfo& athleteInfo) { return {}; }
engine::Tween UnitUtils::DoExistAnim(engine::Transform& transform, engine::Vector3 target,
                                     float runTime, std::function<void()> complete) {
  return {};
}
engine::Tween UnitUtils::DoLandingAnim(UnitMono& unit, SoldierRunBase& model) { return {}; }

}  // namespace racer::race
