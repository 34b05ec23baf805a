#pragma once

#include <functional>
#include <string>

#include "engine/tween/tween.h"
#include "proto/battle_response.pb.h"
#include "race/flow/race_data.h"

namespace racer::engine {
class Transform;
}

namespace racer::race {

class AthleteRunner;
class UnitMono;

struct UnitUtils {
  // Moves the target towards the center until it is within the range.
  static engine::Vector3 ClampPos(engine::Vector3 center, engine::Vector3 target,
                                  float offsetRange);
  // Returns the name that is shown over a unit in a race of that mode.
  static std::string UnitName(CompetitionType battleType, const response::AthleteInfo& athleteInfo,
                              const response::UserInfo& userInfo);
  static std::string UnitAthleteName(const response::AthleteInfo& athleteInfo);
  // Runs to the target along the ground.
  static engine::Tween DoExistAnim(engine::Transform& transform, engine::Vector3 target,
                                   float runTime, std::function<void()> complete);
  // Moves the unit to the ground at this position.
  static void ExistMoveAnim(engine::Transform& transform, engine::Vector3 position);
  // Drops the unit from above before the race.
  static engine::Tween DoLandingAnim(UnitMono& unit, AthleteRunner& model);
  // Poses for the landing, unless the athlete runs already.
  static void DoLandingSit(AthleteRunner& model);
  static void DoLandingIdle(AthleteRunner& model);
};

}  // namespace racer::race
