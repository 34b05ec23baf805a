/*
 * Turns requests for animation states into triggers on the model's animator and decides how fast
 * they play. Requests other than cross-fades end in the three-argument Play, which records
 * currentKey and locks the speed; Run and PlayAtRunSpeed unlock it again, so that
 * UpdateAnimatorSpeed can follow the run speed. Two delayed tasks, for idle poses and for recovery
 * from an impact, compare currentKey when they wake, so a state requested in the meantime is not
 * overridden.
 */
#include "roster/model/anim_hero_anim.h"

#include "engine/math/random.h"
#include "engine/task/waits.h"
#include "net/config/boot_config_manager.h"
#include "net/config/race_records.h"
#include "roster/model/soldier_run_base.h"

namespace racer::roster {

RACER_COMPONENT(AnimHeroAnim);

using engine::Random;

void AnimHeroAnim::OnCreated() {
  animator = GetComponentInChildren<engine::Animator>();
  if (animator) animator->clipEvent += engine::Bind<&AnimHeroAnim::AnimationCallBack>(this);
}

void AnimHeroAnim::AnimationCallBack(const std::string& animationEvent) {
  if (IRunBase) IRunBase->AnimEventHandler(animationEvent);
}

void AnimHeroAnim::Play(engine::StateKey state, float speed, engine::StateKey key) {
  lockAnimatorSpeed = true;
  currentKey = key;
  animator->speed = speed;
  animator->SetTrigger(state);
}

void AnimHeroAnim::PlayAtRunSpeed(engine::StateKey state) {
  Play(state, GetAnimatorSpeed());
  // Play has just set the lock, so it has to be cleared after the call, not before.
  lockAnimatorSpeed = false;
}

void AnimHeroAnim::CrossFade(engine::StateKey state, float transition) {
  lockAnimatorSpeed = false;
  currentKey = state;
  animator->speed = 1;
  animator->CrossFade(state, transition);
}

void AnimHeroAnim::Idle() {
  Play("Idle");
  StartRandomIdleCoroutine();
}

void AnimHeroAnim::IdleA() {
  StopRandomIdleCoroutine();
  Play("Idle");
}

void AnimHeroAnim::Run() {
  Play("Run", animator->speed);
  lockAnimatorSpeed = false;
}

void AnimHeroAnim::Sprint() { Play("Sprint", animator->speed); }

float AnimHeroAnim::GetAnimatorSpeed() const {
  constexpr float SlowRun = 3, FastRun = 20;  // units per second
  constexpr float SlowPlay = 0.6f, FastPlay = 2;
  constexpr float PlayPerRun = 0.28f / 3.4f;
  const float run = IRunBase ? IRunBase->GetRunSpeed() : 0;
  if (run <= SlowRun) return SlowPlay;
  if (run >= FastRun) return FastPlay;
  const auto percent = static_cast<float>(net::BootConfigManager::Battle->BattleCfg.AnimSpeedRatio);
  // Between the limits the play speed rises linearly: 10 units per second give 0.6 + 7 * 0.0824 =
  // 1.18 at a ratio of 100. At that ratio the line meets 2 just at 20; the limits themselves
  // ignore the ratio.
  return (SlowPlay + (run - SlowRun) * PlayPerRun) * percent * 0.01f;
}

void AnimHeroAnim::UpdateAnimatorSpeed() {
  if (!lockAnimatorSpeed) animator->speed = GetAnimatorSpeed();
}

void AnimHeroAnim::UpdateAnimSpeed(float speed) { animator->speed = speed; }

void AnimHeroAnim::StartRandomIdleCoroutine() {
  StopRandomIdleCoroutine();
  if (GetObject().IsActiveInHierarchy()) autoRandomIdle = engine::StartTask(*this, VaryIdle());
}

void AnimHeroAnim::StopRandomIdleCoroutine() { engine::StopTask(std::exchange(autoRandomIdle, 0)); }

engine::Task<> AnimHeroAnim::VaryIdle() {
  constexpr float Shortest = 4, Longest = 8;
  while (true) {
    co_await engine::Seconds(Random::Shared().Range(Shortest, Longest));
    // Poses B to F keep the key "Idle", so the loop goes on after them; StretchIdle and Dance set
    // their own, so it ends at the next check.
    if (currentKey != engine::StateKey("Idle")) co_return;
    RandomIdle();
  }
}

void AnimHeroAnim::RandomIdle() {
  using Pose = void (AnimHeroAnim::*)();
  constexpr std::array<Pose, 7> poses{
      &AnimHeroAnim::IdleB, &AnimHeroAnim::IdleC,       &AnimHeroAnim::IdleD, &AnimHeroAnim::IdleE,
      &AnimHeroAnim::IdleF, &AnimHeroAnim::StretchIdle, &AnimHeroAnim::Dance};
  (this->*poses[Random::Shared().Range(0, static_cast<int>(poses.size()))])();
}

void AnimHeroAnim::RandomPunch() {
  if (Random::Shared().Range(0, 2) == 0) {
    PunchB();
  } else {
    PunchC();
  }
}

void AnimHeroAnim::ImpactIdle() {
  // A second impact within 0.4 seconds cancels the pending recovery, so the wait starts anew.
  engine::StopTask(std::exchange(impactIdle, 0));
  Impact();
  if (GetObject().IsActiveInHierarchy()) {
    impactIdle = engine::StartTask(*this, RecoverFromImpact());
  }
}

engine::Task<> AnimHeroAnim::RecoverFromImpact() {
  co_await engine::Seconds(0.4);
  if (currentKey == engine::StateKey("Impact")) Idle();
}

void AnimHeroAnim::StartAnimator() {
  SetEnabled(true);
  animator->SetEnabled(true);
  animator->speed = 1;
  Idle();
}

void AnimHeroAnim::StopAnimator() {
  // Ends both tasks first, so that neither requests a state after the animator is switched off.
  StopRandomIdleCoroutine();
  engine::StopTask(std::exchange(impactIdle, 0));
  animator->Rebind();
  animator->keepsState = false;
  animator->SetEnabled(false);
  SetEnabled(false);
}

}  // namespace racer::roster
