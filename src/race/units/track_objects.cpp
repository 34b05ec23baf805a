/*
 * Gives track objects their movement, animation and sound. Two inputs drive them: the status in
 * Data, which UpdateItemInternal compares with the last one played, and trigger events, which
 * start one-off reactions. Cow, barrier and donut act only when the status changes, so repeated
 * updates do not restart an animation. Hit and eating sounds play only for the player's own
 * athletes.
 */
#include "race/units/track_objects.h"

#include "core/audio/audio_controller.h"
#include "engine/base/find_value.h"
#include "engine/math/random.h"
#include "race/units/core_data_util.h"
#include "race/units/game_core_manager.h"
#include "race/units/unit_utils.h"

namespace racer::race {

using core::AudioConstant;
using core::AudioController;
using engine::Ease;
using engine::Tween;
using engine::Vector3;

RACER_COMPONENT(InteractCow);
RACER_COMPONENT(InteractBarrier);
RACER_COMPONENT(InteractDonut_Chocolate);
RACER_COMPONENT(InteractSandstorm);
RACER_COMPONENT(InteractBomb);

namespace {

// Whether one of the player's athletes has hit the object. Only such hits are audible.
bool IsByPlayer(const response::EventTrigger& trigger) {
  return GameCoreManager::Instance().IsPlayerUnit(trigger.triggerid());
}

const engine::Transform* FindTriggerPlace(const response::EventTrigger& trigger) {
  const UnitMono* unit = GameCoreManager::Instance().FindUnitMono(trigger.triggerid());
  return unit ? &unit->GetContent() : nullptr;
}

}  // namespace

void InteractCow::UpdateItemInternal() {
  // The exchange stores the new status and returns the old one, so playingStatus is already
  // current below. It starts as Idle, so a cow whose first status is Idle sets no trigger.
  if (std::exchange(playingStatus, Data.status()) == Data.status()) return;
  cowAnim->Reset();
  cowAnim->ShowBody(playingStatus != response::Die);
  switch (playingStatus) {
    case response::Idle:
      return animator->SetTrigger("Idle");
    case response::Active:
      return animator->SetTrigger("Run");
    case response::Effective:
      return animator->SetTrigger("Jump");
    case response::Finish:
      return DoExistAnim();
    default:
      return;
  }
}

void InteractCow::DoExistAnim() {
  constexpr float Distance = 5;
  // A standing object vanishes in place.
  if (Data.movespeed() <= 0) return cowAnim->DoToExist();
  const Vector3 target =
      GetTransform().GetPosition() + CoreDataUtil::ToVector3(Data.face()) * Distance;
  const float way = glm::distance(target, GetTransform().GetPosition());
  // The time is distance over speed: with a face of length 1 the way is 5, so a speed of 10 takes
  // 0.5 seconds. The speed is above 0 here thanks to the early return. The callback holds its own
  // copy of cowAnim and does not need this object.
  UnitUtils::DoExistAnim(GetTransform(), target, way / static_cast<float>(Data.movespeed()),
                         [anim = cowAnim] { anim->DoToExist(); });
}

void InteractCow::TriggerToAttack(const response::EventTrigger&) {
  // Without the rewind, a second attack during a punch would start from a distorted scale.
  Tween::RewindAll(GetObject());
  Tween::PunchScale(*this, Vector3(0.1f), 0.5f, 10, 10);
}

void InteractCow::TriggerToDie(const response::EventTrigger& trigger) {
  cowAnim->DoToDieAnim(FindTriggerPlace(trigger));
  if (!IsByPlayer(trigger)) return;
  constexpr auto& hits = AudioConstant::SfxHitPlayers;
  // The class also serves other animals, which clear moos and keep just the hit sound.
  if (moos) AudioController::PlayShotWithLoad(AudioConstant::SFXCowMoot);
  AudioController::PlayShotWithLoad(
      hits[engine::Random::Shared().Range(0, static_cast<int>(hits.size()))]);
}

void InteractBarrier::UpdateItemInternal() {
  if (std::exchange(playingStatus, Data.status()) == Data.status()) return;
  barrierAnim->Reset();
  barrierAnim->ShowBody(playingStatus != response::Die);
}

void InteractBarrier::TriggerToDie(const response::EventTrigger& trigger) {
  barrierAnim->DoToDieAnim(FindTriggerPlace(trigger));
  if (IsByPlayer(trigger)) AudioController::PlayShotWithLoad(AudioConstant::SFXHitBarrier);
}

void InteractDonut_Chocolate::UpdateItemInternal() {
  // playingStatus starts at -1 here, so the first Idle status already counts as a change and
  // starts the spin.
  if (std::exchange(playingStatus, Data.status()) == Data.status()) return;
  if (playingStatus == response::Idle) DoIdle();
  if (playingStatus == response::Die) DoDie();
}

// Undoes what DoDie leaves behind, a body of scale 0 that is switched off, so the donut can come
// back after Die.
void InteractDonut_Chocolate::DoIdle() {
  rotationAnim.Kill();
  body->SetLocalScale(0.7f);
  body->SetLocalRotation({1, 0, 0, 0});
  body->GetObject().SetActive(true);
  // A full turn at even speed ends where it began, so the loops join without a jerk.
  rotationAnim = Tween::LocalRotateThrough(*body, {0, 360, 0}, rotationTime)
                     .SetEase(Ease::Linear)
                     .SetLoops(engine::Endless);
}

void InteractDonut_Chocolate::DoDie() {
  rotationAnim.Kill();
  // The shrinking reuses the handle of the spin, so the Kill in DoIdle or OnDestroyed stops
  // whichever is running. This matters because the callback uses this object.
  rotationAnim =
      Tween::Scale(*body, 0, 0.3f).OnComplete([this] { body->GetObject().SetActive(false); });
}

void InteractDonut_Chocolate::TriggerToDie(const response::EventTrigger& trigger) {
  if (IsByPlayer(trigger)) AudioController::PlayShotWithLoad(AudioConstant::SFXEatDonut);
}

void InteractSandstorm::OnCreated() {
  const auto sounds = AudioController::Instance();
  if (!sounds || !audioSource) return;
  // Without such a group the source keeps the one it has.
  const auto* const group =
      engine::FindValue(sounds->GetMixerDict(), core::AudioMixerType::HighPriority);
  if (group) audioSource->mixerGroup = *group;
}

}  // namespace racer::race
