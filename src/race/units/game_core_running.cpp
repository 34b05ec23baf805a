/*
 * Applies frame states to units and moves them smoothly in between. UpdateNextPosition and
 * UpdateNextScale store targets in the unit's data, BattleCoreUpdate approaches them with each
 * rendered frame, and Jump takes over position and rotation at once. StartRun enables the movement
 * of an athlete and ReachedFinish disables it, after which the finish behavior moves the athlete
 * instead. Methods that read Data expect it to be set, while Mono and Model may be null and are
 * checked before use.
 */
#include "race/units/game_core_running.h"

#include "core/settings/game_config.h"
#include "engine/effects/trail.h"
#include "engine/loop/time.h"
#include "race/athlete/athlete_runner.h"
#include "race/stage/path_fitter_tool.h"
#include "race/units/carry_unit.h"
#include "race/units/game_core_manager.h"
#include "race/units/game_core_setting.h"
#include "race/units/unit_utils.h"
#include "roster/model/anim_hero_anim.h"

namespace racer::race {

using engine::SmoothDamp;
using engine::Time;
using engine::Vector3;

namespace {

Vector3 ToGround(Vector3 position) {
  return PathFitterTool::FitterToGround(GameCoreSetting::TileMapLayer, position);
}

// Returns the new position, so that the camera can follow the place where the unit really is and
// not its target. SmoothDamp keeps its speed in data.Velocity from one rendered frame to the next,
// so nothing else should change that field during normal movement.
Vector3 UpdateRealPos(UnitData& data, const UnitMono& mono) {
  engine::Transform& base = mono.GetBaseTransform();
  const Vector3 position =
      ToGround(SmoothDamp(base.GetPosition(), data.NextPos, data.Velocity,
                          GameCoreSetting::AthleteMoveSmoothSpeed, Time::Delta()));
  base.SetPosition(position);
  // The rotation covers a share of the remaining angle: at 60 rendered frames per second, 15 / 60
  // turns the unit by a quarter of it each time.
  base.SetRotation(engine::Slerp(base.GetRotation(), data.NextFrameQuaternion,
                                 GameCoreSetting::AthleteSmoothRotateSpeed * Time::Delta()));
  return position;
}

void UpdateRealCamera(UnitData& data, const AthleteUnitMono& mono, Vector3 position) {
  engine::Transform& follow = mono.GetCameraFollow();
  // Keeps the camera target within a set range of the track center, so the view does not follow an
  // athlete all the way to the side.
  const Vector3 target = UnitUtils::ClampPos(data.NextTrackCenter, position,
                                             GameCoreSetting::CameraTrackOffsetRange());
  follow.SetPosition(ToGround(SmoothDamp(follow.GetPosition(), target, data.CameraFollowVelocity,
                                         GameCoreSetting::CameraFollowSmoothSpeed, Time::Delta())));
}

// Scales the content and not the base transform, which carries the position and rotation.
void UpdateRealModelSize(AthleteUnitData& data, const AthleteUnitMono& mono) {
  constexpr float SmoothSeconds = 0.1f;
  engine::Transform& content = mono.GetContent();
  content.SetLocalScale(SmoothDamp(content.GetLocalScale(), data.NextModelScale,
                                   data.ModelScaleVelocity, SmoothSeconds, Time::Delta()));
}

// Moves the unit at once. Clears its trails, which would otherwise start at the old position.
void Place(const UnitMono& mono, Vector3 position, const engine::Quaternion& rotation) {
  mono.GetBaseTransform().SetPosition(position);
  mono.GetBaseTransform().SetRotation(rotation);
  for (engine::Trail* trail : mono.GetComponentsInChildren<engine::Trail>()) trail->Clear();
}

}  // namespace

void GameCoreRunning::BattleCoreUpdate(const AthleteUnitFullData& athlete) {
  AthleteUnitData& data = *athlete.Data;
  // After the finish line the finish behavior moves the base transform, and smoothing towards
  // NextPos would pull the athlete back.
  if (!athlete.Mono || !data.Running || data.ReachedFinish) return;
  const Vector3 position = UpdateRealPos(data, *athlete.Mono);
  UpdateRealCamera(data, *athlete.Mono, position);
  UpdateRealModelSize(data, *athlete.Mono);
}

void GameCoreRunning::BattleCoreUpdate(const InteractUnitFullData& object) {
  const response::ObjectStatus status = object.Data->Status;
  // Objects have no Running flag; their status alone decides whether they still move.
  if (!object.Mono || status == response::Die || status == response::Finish) return;
  UpdateRealPos(*object.Data, *object.Mono);
}

void GameCoreRunning::Jump(const AthleteUnitFullData& athlete) {
  if (!athlete.Mono) return;
  AthleteUnitData& data = *athlete.Data;
  // Speed left over from the smoothing would otherwise carry unit and camera past the new position
  // in the next rendered frames.
  data.Velocity = data.CameraFollowVelocity = Vector3(0);
  Place(*athlete.Mono, data.NextPos, data.NextFrameQuaternion);
  // The camera has to jump too, or it would glide over from the old place.
  athlete.Mono->GetCameraFollow().SetPosition(UnitUtils::ClampPos(
      data.NextTrackCenter, data.NextPos, GameCoreSetting::CameraTrackOffsetRange()));
}

void GameCoreRunning::Jump(const InteractUnitFullData& object) {
  if (!object.Mono) return;
  object.Data->Velocity = Vector3(0);
  Place(*object.Mono, ToGround(object.Data->NextPos), object.Data->NextFrameQuaternion);
}

void GameCoreRunning::PlaceBehindFinish(const AthleteUnitFullData& athlete, Vector3 endDirection) {
  // The finish move has to be started first, because EndExistAnim is meant to end it.
  GameCoreManager::Instance().CustomBehavior.FinishAnim->UnitFinishAnim(athlete, endDirection);
  if (athlete.Mono) athlete.Mono->EndExistAnim();
}

void GameCoreRunning::StartRun(const AthleteUnitFullData& athlete) {
  AthleteUnitData& data = *athlete.Data;
  // Makes repeated calls harmless: only the first one after a stop resets the finish flags and
  // starts the model.
  if (data.Running) return;
  // Extrapolation may have moved the athlete over the finish line too early. Stops its movement
  // after the line in that case.
  if (data.ReachedFinish && athlete.Mono) athlete.Mono->StopAllAnim();
  data.Running = true;
  // Clearing ReachedFinish lets BattleCoreUpdate move the athlete again and lets a later
  // ReachedFinish take effect.
  data.ReachedFinish = data.FinishAnimEnd = false;
  if (athlete.Model) athlete.Model->StartRun();
}

void GameCoreRunning::UpdateNextPosition(const AthleteUnitFullData& athlete, Vector3 position,
                                         Vector3 trackCenter, const engine::Quaternion& rotation,
                                         float speed) {
  constexpr float LowestSpeed = 6;
  AthleteUnitData& data = *athlete.Data;
  data.NextPos = position;
  data.NextTrackCenter = trackCenter;
  data.NextFrameQuaternion = rotation;
  // The lower bound also applies to the finish run, whose duration is the distance divided by
  // RunSpeed. A reported speed of 0 is stored as 6.
  data.RunSpeed = std::max(speed, LowestSpeed);
  if (athlete.Model) {
    // The model keeps its own copy of the speed, which must be set before the animator is updated
    // from it. If the model is still loading, only the data receives the value.
    athlete.Model->RunSpeed = data.RunSpeed;
    athlete.Model->UpdateRunAnimatorSpeed();
  }
}

void GameCoreRunning::UpdateNextScale(const AthleteUnitFullData& athlete, float size) {
  // The size is an offset from normal size in ten-thousandths: 0 gives a scale of 1, 5000 gives
  // 1.5 and -5000 gives 0.5.
  athlete.Data->NextModelScale = Vector3(size / core::GameConfig::INT_TEN_THOUSAND + 1);
}

void GameCoreRunning::TriggerEffectSkill(const response::SkillAndBuffState& state,
                                         const AthleteUnitFullData& athlete) {
  if (athlete.Model) {
    athlete.Model->ChangeSkillType(static_cast<SkillFlagType>(state.stateflag()),
                                   static_cast<float>(state.effectvalue()));
  }
}

void GameCoreRunning::TriggerEffectOperate(const response::SkillAndBuffState& state,
                                           const AthleteUnitFullData& athlete) {
  if (!athlete.Mono) return;
  athlete.Mono->OnEffectTrigger(state);
  athlete.Mono->OnEffectOperate(state, athlete);
}

void GameCoreRunning::TriggerEffectItem(const response::SkillAndBuffState& state,
                                        const AthleteUnitFullData& athlete) {
  if (!athlete.Mono) return;
  athlete.Mono->OnEffectTrigger(state);
  athlete.Mono->EffectTriggerTip(state);
}

void GameCoreRunning::ApplyMissedEffect(const response::SkillAndBuffState& state,
                                        const AthleteUnitFullData& athlete) {
  if (!athlete.Mono) return;
  athlete.Mono->OnEffectTrigger(state);
  // Operations are replayed in full, but for other types the tip that TriggerEffectItem shows is
  // left out, as its moment has passed.
  if (state.statetype() == static_cast<int>(EffectStateType::Operate)) {
    athlete.Mono->OnEffectOperate(state, athlete);
  }
}

void GameCoreRunning::ReachedFinish(const AthleteUnitFullData& athlete) {
  AthleteUnitData& data = *athlete.Data;
  // A finish may be reported again; Complete must run only once for each run.
  if (data.ReachedFinish) return;
  data.Running = false;
  data.ReachedFinish = true;
  if (athlete.Model) athlete.Model->Complete();
}

void GameCoreRunning::DoRunFinish(const AthleteUnitFullData& athlete, Vector3 endDirection) {
  GameCoreManager& core = GameCoreManager::Instance();
  core.CustomBehavior.FinishAnim->UnitFinishAnim(athlete, endDirection);
  // The map entity is only asked for once the map has loaded. The athlete's finish run does not
  // depend on it.
  if (core.IsPlayerUnit(athlete.Data->UnitId) && core.MapLoader.LoadComplete()) {
    MapEffect::MapCompleteEffect(*core.MapLoader.GetMapEntity()->MapRoot);
  }
}

void GameCoreRunning::StopAllAnim(const AthleteUnitFullData& athlete) {
  if (athlete.Mono) athlete.Mono->StopAllAnim();
  if (athlete.Model) athlete.Model->anim->Idle();
}

void GameCoreRunning::StopAllState(const AthleteUnitFullData& athlete) {
  if (athlete.Mono) athlete.Mono->HideAllEffect();
  // Empties the dictionary before the loop, because RecycleItem destroys the scene objects and the
  // unit must not keep pointers to them.
  for (const auto& [id, carried] : std::exchange(athlete.Data->CarryUnitDict, {})) {
    // An entry can be null, as CarryUnitUtil::Create returns null for a model that cannot be
    // carried.
    if (carried) carried->RecycleItem();
  }
}

}  // namespace racer::race
