#pragma once

#include "race/units/core_data.h"

namespace racer::race {

class MapLoader;

// What the frame engine does with one unit: takes over what a frame tells of it, and moves it there
// smoothly in each rendered frame.
struct GameCoreRunning {
  // Each rendered frame.
  static void BattleCoreUpdate(const AthleteUnitFullData& athlete);
  static void BattleCoreUpdate(const InteractUnitFullData& object);

  // Stands at once where it would run to.
  static void Jump(const AthleteUnitFullData& athlete);
  static void Jump(const InteractUnitFullData& object);
  // Has run out, danced and rested while nobody looked.
  static void StandBehindLine(const AthleteUnitFullData& athlete, engine::Vector3 endDirection);

  // Each applied frame.
  static void StartRun(const AthleteUnitFullData& athlete);
  static void UpdateNextPosition(const AthleteUnitFullData& athlete, engine::Vector3 position,
                                 engine::Vector3 trackCenter, const engine::Quaternion& rotation,
                                 float speed);
  static void UpdateNextScale(const AthleteUnitFullData& athlete, float size);
  static void TriggerEffectSkill(const response::SkillAndBuffState& state,
                                 const AthleteUnitFullData& athlete);
  static void TriggerEffectOperate(const response::SkillAndBuffState& state,
                                   const AthleteUnitFullData& athlete);
  static void TriggerEffectItem(const response::SkillAndBuffState& state,
                                const AthleteUnitFullData& athlete);
  // An item or operation works, or no longer does, since a moment that nobody has seen.
  static void TakeUpEffect(const response::SkillAndBuffState& state,
                           const AthleteUnitFullData& athlete);

  static void ReachedFinish(const AthleteUnitFullData& athlete);
  // The run-out, with flowers for the player's.
  static void DoRunFinish(const AthleteUnitFullData& athlete, engine::Vector3 endDirection);
  static void StopAllAnim(const AthleteUnitFullData& athlete);
  static void StopAllState(const AthleteUnitFullData& athlete);
};

}  // namespace racer::race
