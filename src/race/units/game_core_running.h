#pragma once

#include "race/units/core_data.h"

namespace racer::race {

class MapLoader;

// The frame engine's operations on a single unit: applying its state from a frame, and moving it
// there smoothly.
struct GameCoreRunning {
  // Called for each rendered frame.
  static void BattleCoreUpdate(const AthleteUnitFullData& athlete);
  static void BattleCoreUpdate(const InteractUnitFullData& object);

  // Jumps to the target position.
  static void Jump(const AthleteUnitFullData& athlete);
  static void Jump(const InteractUnitFullData& object);
  // Places an athlete whose finish the player has missed. It stands where it would have stopped
  // after the finish line.
  static void PlaceBehindFinish(const AthleteUnitFullData& athlete, engine::Vector3 endDirection);

  // Called when a frame is applied.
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
  // Applies the beginning or end of an item or operation from a missed frame. Shows only lasting
  // effects.
  static void ApplyMissedEffect(const response::SkillAndBuffState& state,
                                const AthleteUnitFullData& athlete);

  static void ReachedFinish(const AthleteUnitFullData& athlete);
  // Lets the athlete run on after the finish line. Shows flowers for the player's athletes.
  static void DoRunFinish(const AthleteUnitFullData& athlete, engine::Vector3 endDirection);
  static void StopAllAnim(const AthleteUnitFullData& athlete);
  static void StopAllState(const AthleteUnitFullData& athlete);
};

}  // namespace racer::race
