/*
 * Plays what happens when the runner touches a beat: stars, vibration, sound, scoring, and two
 * halves that fly apart. A beat goes through a cycle: Init records the rest poses and the recycle
 * callback, OnTriggerEnter scores and starts the flight, and Recycle restores the poses and hands
 * the beat back. Init must run again before the beat can score once more.
 */
#include "home/beat_run/beat_view.h"

#include "core/platform/vibration.h"
#include "engine/effects/particle_system.h"
#include "engine/math/random.h"
#include "engine/render/mesh_renderer.h"
#include "engine/tween/tween.h"
#include "home/beat_run/beat_run_audio_controller.h"
#include "home/beat_run/beat_run_battle_manager.h"
#include "home/beat_run/player_controller.h"
#include "roster/model/soldier_run_base.h"

namespace racer::home {

RACER_COMPONENT(HitEffectView);
RACER_COMPONENT(BeatView);

using engine::JointPose;
using engine::Random;
using engine::Transform;
using engine::Tween;
using engine::Vector3;

namespace {

JointPose GetPose(const Transform& transform) {
  return {transform.GetLocalPosition(), transform.GetLocalRotation(), transform.GetLocalScale()};
}

// Leaves the scale alone, as the flight changes just position and rotation.
void SetPose(Transform& transform, const JointPose& pose) {
  transform.SetLocalPosition(pose.position);
  transform.SetLocalRotation(pose.rotation);
}

}  // namespace

void HitEffectView::Play(Transform& at) {
  GetObject().SetActive(true);
  target = &at;
  effect->Restart();
  // Places the stars at the runner at once instead of waiting for the next update.
  OnUpdate();
}

void HitEffectView::OnUpdate() {
  static constexpr Vector3 BeforeTheRunner{0, -1, 2};
  // Switches the object off when the stars have faded. Play switches it on again.
  if (!target || effect->HasStopped()) return GetObject().SetActive(false);
  effect->GetTransform().SetPosition(target->GetPosition() + BeforeTheRunner);
}

void BeatView::InitMaterial(engine::Material& material) {
  for (const auto& half : {beatLeft, beatRight}) {
    half->Require<engine::MeshRenderer>().materials = {&material};
  }
}

void BeatView::Init(std::int32_t group, std::function<void(BeatView&)> recycle) {
  groupId = group;
  // The current poses become the rest poses, so both halves must be in place when Init is called.
  restLeft = GetPose(*beatLeft);
  restRight = GetPose(*beatRight);
  recycleAction = std::move(recycle);
}

// Counts the beat when the runner touches it. Players need not tap at the right moment.
void BeatView::OnTriggerEnter(const engine::Contact& contact) {
  auto* const runner = contact.GetOtherObject().GetComponent<PlayerController>();
  const auto run = BeatRunBattleManager::Instance();
  // The callback is empty before Init and after Recycle, so a beat in that state does not count.
  if (!runner || !run || !recycleAction) return;
  effect->Play(runner->GetHeadTop());
  runner->Hit();
  MoveAnimation();
  core::PlatformVibration::Vibrate(15, core::ImpactStyle::Soft);
  if (const auto audio = BeatRunAudioController::Instance()) {
    const BeatRunGameConfig& config = BeatRunConstant::BeatRunGameConfig;
    audio->PlayShotWithLoad(config.ImpactSound, config.SoundVolume);
  }
  run->UpdateScore(groupId);
  run->UpdateCombo(groupId);
  run->UpdateHit(groupId);
}

void BeatView::MoveAnimation() {
  FlyOff(*beatLeft, -1, {});
  // One half alone carries the callback. Both flights last equally long, and a second Recycle
  // would call an empty function.
  FlyOff(*beatRight, 1, [this] { Recycle(); });
}

void BeatView::FlyOff(Transform& half, float side, std::function<void()> onComplete) {
  constexpr float Height = 10, Distance = 70;
  Random& random = Random::Shared();
  const auto pickWay = [&] { return static_cast<float>(random.Range(5, 8)); };
  const auto pickTurn = [&] { return random.Range(1000.0f, 1799.0f); };
  // With side -1 and picks of 6 and 5, the left half moves by {-6, 10, 75}.
  const Vector3 way{side * pickWay(), Height, Distance + pickWay()};
  const Vector3 turns{pickTurn(), pickTurn(), pickTurn()};
  engine::Sequence(*this)
      .Append(Tween::LocalMove(half, half.GetLocalPosition() + way, duration))
      .Join(Tween::LocalRotateThrough(half, turns, duration))
      .OnComplete(std::move(onComplete));
}

void BeatView::Recycle() {
  SetPose(*beatLeft, restLeft);
  SetPose(*beatRight, restRight);
  // The member is emptied before the call, so a callback that calls Init again does not lose the
  // new function.
  std::exchange(recycleAction, nullptr)(*this);
}

}  // namespace racer::home
