/*
 * Choreographs the capsule machine with tweens, physics and animation events. Feeding only
 * triggers the lever animation, whose Charging event then starts the lights, the camera zoom and
 * the endless shaking. A result and a reset both pass through EndWork, which waits out the minimum
 * running time and then plays one shared end sequence, with or without capsules. Feeding has to
 * come before either of them, because it sets the start time from which that wait is computed.
 */
#include "athletes/capture/capture_gacha_machine.h"

#include "athletes/capture/capture_by_random.h"
#include "athletes/capture/capture_gacha_wall.h"
#include "core/audio/audio_controller.h"
#include "core/kits/collection_kit.h"
#include "core/screen/camera_fit.h"
#include "engine/animation/animator.h"
#include "engine/effects/particle_system.h"
#include "engine/loop/time.h"
#include "engine/math/random.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/copy.h"
#include "ui/toolkit/anim_event_helper.h"

namespace racer::athletes {

using core::AudioConstant;
using core::AudioController;
using engine::Bind;
using engine::Ease;
using engine::Endless;
using engine::LoopType;
using engine::Random;
using engine::Tween;

RACER_COMPONENT(CaptureGachaMachine);

void CaptureGachaMachine::OnFirstFrame() {
  // The effects hang on these named events, so sounds and shaking follow the animation instead of
  // a separate timer.
  animEventHelper->RegisterEvent("Coin", Bind<&CaptureGachaMachine::OnAnimEventCoin>(this));
  animEventHelper->RegisterEvent("Lever", Bind<&CaptureGachaMachine::OnAnimEventLever>(this));
  animEventHelper->RegisterEvent("Charging", Bind<&CaptureGachaMachine::OnAnimEventCharging>(this));
}

void CaptureGachaMachine::OnDestroyed() {
  // The scale, shake and rotate tweens loop endlessly and would not finish by themselves.
  for (Tween* tween :
       {&scaleSeq, &shakeTween, &rotateTween, &cameraSeq, &dispensedWaitSeq, &endSeq}) {
    tween->Kill();
  }
}

void CaptureGachaMachine::OnAnimEventCoin() {
  AudioController::PlayShotWithLoad(AudioConstant::SfxGachaCoin);
}

void CaptureGachaMachine::OnAnimEventLever() {
  AudioController::PlayShotWithLoad(AudioConstant::SfxGachaLever);
}

void CaptureGachaMachine::OnAnimEventCharging() {
  PlayMachineWorkAnim();
  AudioController::PlayShotWithLoad(AudioConstant::SfxGachaCharging);
}

void CaptureGachaMachine::ShowFace(Face face) {
  machineEmoji.at(Normal)->SetActive(face == Normal);
  machineEmoji.at(Charging)->SetActive(face == Charging);
}

void CaptureGachaMachine::PlayMachineEnterAnim(Action onComplete) {
  constexpr float FallTime = 0.7f, Landing = 0.49f, Shaking = 0.3f;
  ShowFace(Normal);
  engine::Transform& place = machine->GetTransform();
  place.SetPosition(machineEnterPoint->GetTransform().GetPosition());
  place.SetLocalScale({1, 0.9f, 1});
  // Only the height is tweened. The machine keeps the x and z of the enter point until an end
  // animation moves it to the final point.
  Tween::MoveY(*machine, machineFinalPoint->GetTransform().GetPosition().y, FallTime)
      .SetEase(enterMoveCurve);
  Tween::ScaleY(*machine, 1, FallTime).SetEase(enterScaleCurve);
  // The walls push from 0.49 s to 0.79 s, so they start shortly before the 0.7 s fall ends and
  // stop shortly after it. Only then does onComplete run.
  engine::Sequence(*this)
      .AppendInterval(Landing)
      .AppendCallback(
          [this] { wallControl->EnableTrigger(forceAmountMinOnDrop, forceAmountMaxOnDrop); })
      .AppendInterval(Shaking)
      .AppendCallback([this, onComplete = std::move(onComplete)] {
        wallControl->DisableTrigger();
        onComplete();
      });
}

void CaptureGachaMachine::PlayMachineFeeding() {
  machineAnimator->SetTrigger("Lever");
  // The minimum time counts from the lever, not from the Charging event, so it includes the
  // lead-in of the animation.
  workAnimStartTime = engine::Time::Now();
}

void CaptureGachaMachine::PlayMachineWorkAnim() {
  // Ends the loops of an earlier run before their fields are overwritten. Otherwise two endless
  // loops could work on the same machine, and the fields would no longer reach the older one.
  scaleSeq.Kill();
  StopShaking();
  enterLight->GetObject().SetActive(true);
  // Has to be set on each run, because AppendLightsOut leaves both lights at zero and inactive.
  enterLight->intensity = enterLightIntensity;
  completeLight->GetObject().SetActive(true);
  completeLight->intensity = completeLightIntensity;
  enterParticle->GetObject().SetActive(true);
  enterParticle->Play();
  ShowFace(Charging);
  wallControl->EnableTrigger(forceAmountMinOnCharging, forceAmountMaxOnCharging);
  cameraSeq.Kill();
  cameraSeq = MoveCamera(zoomFieldOfView, 0.7f, bgMaterialDarkColor, 1, Ease::InSine);
  // One pass takes 0.4 s, up to 1.05 and down to 0.95, and is then played backwards, so the height
  // swings without a jump.
  scaleSeq = engine::Sequence(*this)
                 .Append(Tween::ScaleY(*machine, 1.05f, 0.15f).SetEase(Ease::InSine))
                 .Append(Tween::ScaleY(*machine, 0.95f, 0.25f).SetEase(Ease::InSine))
                 .SetLoops(Endless, LoopType::BackAndForth);
  shakeTween = Tween::ShakePosition(*machine, engine::Vector3(shakeStrength), shakeDuration,
                                    shakeVibrato, shakeRandomness, false)
                   .SetLoops(Endless);
  rotateTween = Tween::LocalRotate(*machine, {0, rotateAngle, 0}, rotateDuration)
                    .SetEase(Ease::InOutSine)
                    .SetLoops(Endless, LoopType::BackAndForth);
}

Tween CaptureGachaMachine::MoveCamera(float fieldOfView, float light,
                                      const engine::Color& background, float seconds, Ease ease) {
  auto& lens = machineCamera->Require<core::VertMinusCameraFov>();
  // The zoom, the scene light and the background tints run side by side with the same length and
  // easing. The caller decides what becomes of the tween: the work animation keeps it in
  // cameraSeq, and the end animation nests it in endSeq.
  Tween together = engine::Sequence(*this)
                       .Append(lens.Zoom(fieldOfView, seconds).SetEase(ease))
                       .Join(Tween::Intensity(*sceneLight, light, seconds).SetEase(ease));
  for (const auto& part : bgMeshRenderer) {
    together.Join(Tween::Tint(part->GetOwnMaterial(), background, seconds).SetEase(ease));
  }
  return together;
}

void CaptureGachaMachine::StopShaking() {
  shakeTween.Kill();
  rotateTween.Kill();
}

void CaptureGachaMachine::PlayMachineDispensed(const Rewards& rewardDataList,
                                               Action onWorkCompleteAction) {
  // Stored before the wait, because AppendCapsules reads it only when the end sequence is built.
  rewardList = rewardDataList;
  EndWork(true, std::move(onWorkCompleteAction));
}

void CaptureGachaMachine::PlayMachineReset(Action onResetCompleteAction) {
  EndWork(false, std::move(onResetCompleteAction));
}

void CaptureGachaMachine::EndWork(bool hasCapsules, Action onComplete) {
  // Measures animation time, not real time. If a frame took long, the machine would otherwise stop
  // before its lever starts it, and then stay enlarged.
  const double worked = engine::Time::Now() - workAnimStartTime;
  // Only one ending may be pending or playing, so a result that arrives during a reset takes the
  // place of that reset.
  dispensedWaitSeq.Kill();
  endSeq.Kill();
  dispensedWaitSeq =
      engine::DelayedCall(*this, std::max(workAnimMinTime - static_cast<float>(worked), 0.0f),
                          [this, hasCapsules, onComplete = std::move(onComplete)] {
                            PlayMachineEndAnim(hasCapsules, onComplete);
                          });
}

void CaptureGachaMachine::PlayMachineEndAnim(bool hasCapsules, const Action& onComplete) {
  // The zoom in may still be running, and it would work against the zoom out on the same lens and
  // lights.
  cameraSeq.Kill();
  endSeq = engine::Sequence(*this)
               .Append(MoveCamera(defaultFieldOfView, sceneLightIntensity, bgMaterialLightColor,
                                  0.5f, Ease::OutSine))
               .AppendCallback([this] {
                 enterParticle->Stop();
                 wallControl->DisableTrigger();
                 // The loops go on during the 0.5 s camera move. They must end before
                 // AppendSquash's tweens, which change the same scale, rotation and position.
                 scaleSeq.Kill();
                 StopShaking();
               });
  AppendSquash(endSeq, hasCapsules);
  AppendLightsOut(endSeq);
  if (hasCapsules) AppendCapsules(endSeq);
  endSeq.OnComplete([this, onComplete] {
    onComplete();
    // Disables the effects, because they would play again whenever the machine is shown.
    enterParticle->GetObject().SetActive(false);
    completeParticle->SetActive(false);
    machineAnimator->SetTrigger("Idle");
    // Empties the list before the capsules are destroyed, so the next run starts with none.
    for (const auto& capsule : std::exchange(genGachaList, {})) engine::Destroy(capsule);
  });
}

void CaptureGachaMachine::AppendSquash(Tween& sequence, bool hasCapsules) {
  const engine::Transform& rest = machineFinalPoint->GetTransform();
  sequence.Append(Tween::ScaleY(*machine, 0.85f, 0.15f))
      .AppendCallback([this, hasCapsules] {
        if (hasCapsules) {
          // Switching the object off first makes the effect start anew even if it is still active
          // from an earlier run.
          completeParticle->SetActive(false);
          completeParticle->SetActive(true);
        }
        ShowFace(Normal);
      })
      .Append(engine::Sequence(*this)
                  .Append(Tween::ScaleY(*machine, 1.15f, 0.15f))
                  .Append(Tween::ScaleY(*machine, 1, 0.1f)))
      .Join(Tween::LocalRotate(*machine, rest.GetLocalEuler(), 0.5f).SetEase(Ease::OutSine))
      .Join(Tween::Move(*machine, rest.GetPosition(), 0.5f).SetEase(Ease::OutSine));
}

void CaptureGachaMachine::AppendLightsOut(Tween& sequence) {
  constexpr float Time = 0.15f;
  sequence.Append(Tween::Intensity(*enterLight, 0, Time).SetEase(Ease::InSine))
      .Join(Tween::Intensity(*completeLight, 0, Time).SetEase(Ease::InSine))
      .AppendCallback([this] {
        enterLight->GetObject().SetActive(false);
        completeLight->GetObject().SetActive(false);
      });
}

void CaptureGachaMachine::AppendCapsules(Tween& sequence) {
  for (const core::RewardData& reward : rewardList) {
    // Other rewards get no capsule and no pause. Two athletes among three rewards take 1.2 to 1.8
    // s, plus the closing second.
    if (reward.GetMainType() != core::ResMainType::Athlete) continue;
    // Captures the reward by value, so the callback does not depend on rewardList staying
    // unchanged.
    sequence.AppendCallback([this, reward] { GetOneGaCha(reward); })
        .AppendInterval(Random::Shared().Range(0.6f, 0.9f));
  }
  // Gives the last capsule time to fall before the end of the sequence destroys it.
  sequence.AppendInterval(1);
}

void CaptureGachaMachine::GetOneGaCha(const core::RewardData& reward) {
  const auto source =
      core::CollectionKit::GetElementSafe(gachaCapsuleList, CaptureByRandom::GetRarity(reward));
  engine::SceneObject& capsule = engine::Instantiate(*source, gachaContent.Get());
  genGachaList.emplace_back(&capsule);
  auto& body = capsule.Require<engine::RigidBody>();
  body.SetDrag(0.5f);
  // The whole-number range includes zero, so a capsule may also drop without spin.
  body.AddTorque({0, static_cast<float>(Random::Shared().Range(-5, 5)), 0});
  body.AddImpulse(gachaContent->GetTransform().GetForward());
  AudioController::PlayShotWithLoad(AudioConstant::SfxGachaDrop);
}

}  // namespace racer::athletes
