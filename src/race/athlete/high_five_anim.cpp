/*
 * Runs a repeating invitation on the athlete's model and waits for a tap near its hand.
 * PlayHighFiveEnter starts HighFiveA, which hands over to HighFiveC by timer; HighFiveC then
 * reschedules itself until OnUpdate sees a tap and calls HighFiveD. That stops the timers, plays
 * the response and, after a last delay, restarts the idle animations and runs the callback.
 * Meanwhile OnLateUpdate keeps the tip effect at the hand.
 */
#include "race/athlete/high_five_anim.h"

#include "core/audio/audio_controller.h"
#include "core/settings/timer.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "race/effects/game_effect_manager.h"
#include "race/stage/race_cameras.h"
#include "roster/model/anim_hero_anim.h"

namespace racer::race {

RACER_COMPONENT(HighFiveAnim);

roster::AnimHeroAnim& HighFiveAnim::GetAnim() const {
  return *engine::Ref(GetComponentInParent<roster::SoldierRunBase>())->anim;
}
engine::Animator& HighFiveAnim::GetAnimator() const { return GetAnim().GetAnimator(); }

engine::Vector3 HighFiveAnim::GetHandPosition() const {
  const engine::Ref runner = GetComponentInParent<roster::SoldierRunBase>();
  return runner->hands.at(1)->GetTransform().GetPosition();
}

engine::Vector2 HighFiveAnim::GetHandOnScreen() const {
  const auto cameras = GameCameraManager::Instance();
  const engine::Camera* camera = cameras ? cameras->GetCurrentUseCamera() : nullptr;
  return camera ? engine::Vector2(camera->WorldToScreen(GetHandPosition())) : engine::Vector2(0);
}

void HighFiveAnim::PlayHighFiveEnter(std::function<void()> complete) {
  if (mState != State::Default) return;
  onComplete = std::move(complete);
  mState = State::StartHighFive;
  GetAnim().StopRandomIdleCoroutine();  // no idle animations with the hand raised
  HighFiveA();
}

void HighFiveAnim::HighFiveA() {
  mState = State::StartListen;
  const float seconds = GetAnimator().GetClipLength("HighFiveA");
  tipEffDelayCo = core::Timer::Schedule(
      seconds, [this] { ShowTip(); }, *this);
  GetAnimator().SetTrigger("HighFiveA");
  // With a clip of 2 s and waiteCTime at 3, the tip appears after 2 s and HighFiveC starts after 5
  // s.
  state2CCo = core::Timer::Schedule(
      seconds + waiteCTime, [this] { HighFiveC(); }, *this);
}

void HighFiveAnim::HighFiveC() {
  const float seconds = GetAnimator().GetClipLength("HighFiveC");
  GetAnimator().SetTrigger("HighFiveC");
  tipEffDelayCo = core::Timer::Schedule(
      seconds, [this] { ShowTip(); }, *this);
  // This chain has no end of its own; HighFiveD breaks it through state2CCo.
  state2CCo = core::Timer::Schedule(
      seconds + waiteCTime, [this] { HighFiveC(); }, *this);
}

void HighFiveAnim::HighFiveD() {
  GameEffectManager::Instance().ShowEffect(effect, GetHandPosition(), nullptr);
  GetAnimator().SetTrigger("HighFiveD");
  core::AudioController::PlayShotWithLoad(core::AudioConstant::SFXHighFive1);
  core::AudioController::PlayShotWithLoad(core::AudioConstant::SFXHighFive2);
  if (BaseEffect* tip = tipEff.Get()) tip->RecycleImmediately();
  // Both timers must stop here, or a late tip or another HighFiveC would follow the accepted tap.
  engine::StopTask(std::exchange(tipEffDelayCo, 0));
  engine::StopTask(std::exchange(state2CCo, 0));
  mState = State::Default;
  // The callback moves into the timer, so onComplete is already empty while the length of the
  // Victory clip runs down.
  core::Timer::Schedule(
      GetAnimator().GetClipLength("Victory"),
      [this, complete = std::exchange(onComplete, nullptr)] {
        GetAnim().StartRandomIdleCoroutine();
        if (complete) complete();
      },
      *this);
}

void HighFiveAnim::ShowTip() {
  tipEff = GameEffectManager::Instance().ShowEffect(tipEffect, GetHandPosition(), nullptr);
}

void HighFiveAnim::OnUpdate() {
  // Taps count as soon as HighFiveA has started, even before the first tip shows.
  if (mState != State::StartListen || !engine::Input::WasPressed()) return;
  if (glm::distance(engine::Input::GetPosition(), GetHandOnScreen()) < radius) HighFiveD();
}

void HighFiveAnim::OnLateUpdate() {
  if (BaseEffect* tip = tipEff.Get()) tip->GetTransform().SetPosition(GetHandPosition());
}

void HighFiveAnim::OnDestroyed() {
  // The tip was shown without a node to hang on, so it is ended here explicitly.
  if (BaseEffect* tip = tipEff.Get()) tip->RecycleImmediately();
}

}  // namespace racer::race
