/*
 * Runs two transitions that cover the screen while something else changes behind them: moving
 * clouds and a fade to white. In both, Show switches on an object that blocks touches and starts a
 * tween sequence, and Hide switches the blocker off and starts the way back. Callbacks are steps
 * of these sequences, so their place in the order decides what the player sees when they run.
 */
#include "core/loading/transitions.h"

#include "core/audio/audio_controller.h"
#include "core/dialog/dialog.h"
#include "core/kits/dizoz_ivi.h"
#include "core/screen/ui_camera.h"

namespace racer::core {

RACER_COMPONENT(TransitionCloud);
RACER_COMPONENT(TransitionFade);

using engine::Ease;
using engine::Tween;

namespace {

void SetCanvas(engine::Canvas& canvas) {
  canvas.camera = UICamera::Current ? UICamera::Current->UiCam : UICamera::GetUICamera();
  canvas.SetSortingLayer("UI");
}

}  // namespace

void TransitionCloud::OnCreated() {
  MonoSingleton::OnCreated();
  SetCanvas(*canvas);
  DizozIvi::SetActiveVirtual(cloudRect, false);
  DizozIvi::SetActiveVirtual(blockRect, false);
}

float TransitionCloud::GetTargetY(const engine::Ref<engine::RectTransform>& area) const {
  // Turns a marker's position into one for the clouds: with a block height of 1000 and a marker at
  // y 300, the target is 700.
  return blockRect->GetHeight() - area->GetAnchoredPosition().y;
}

void TransitionCloud::Show(float animTime) {
  DizozIvi::SetActiveVirtual(blockRect, true);
  DizozIvi::SetActiveVirtual(cloudRect, true);
  cloudRect->SetAnchoredPosition({0, 0});
  // An earlier Hide may still be running, and its OnComplete would switch the clouds off while
  // they should cover the screen.
  inOutSeq.Kill();
  inOutSeq = engine::Sequence(*this)
                 .Append(Tween::AnchoredMoveY(*cloudRect, GetTargetY(areaFadeIn), animTime)
                             .SetEase(Ease::Linear))
                 .Append(Tween::AnchoredMoveY(*cloudRect, GetTargetY(areaSlowMove), 0.4f)
                             .SetEase(Ease::Linear));
}

void TransitionCloud::Hide(std::function<void()> prepareEnd) {
  inOutSeq.Kill();
  DizozIvi::SetActiveVirtual(blockRect, false);
  inOutSeq = engine::Sequence(*this);
  if (prepareEnd) inOutSeq.AppendCallback(std::move(prepareEnd));
  inOutSeq
      .Append(Tween::AnchoredMoveY(*cloudRect, GetTargetY(areaFadeOut), 0.4f).SetEase(Ease::InSine))
      .OnComplete([this] { DizozIvi::SetActiveVirtual(cloudRect, false); });
}

void TransitionFade::OnCreated() {
  MonoSingleton::OnCreated();
  SetCanvas(*canvas);
  DizozIvi::SetAlpha(whiteImage, 0);
  DizozIvi::SetActiveVirtual(block, false);
}

void TransitionFade::Show(std::function<void()> callback) {
  // Blocks touches before the fade starts, not when it ends. IsUnderWay also relies on this.
  DizozIvi::SetActiveVirtual(block, true);
  animSeq.Kill();
  animSeq =
      engine::Sequence(*this).Append(Tween::Fade(*whiteImage, 1, 0.3f).SetEase(Ease::OutSine));
  if (callback) animSeq.AppendCallback(std::move(callback));
}

void TransitionFade::OfferCancel(std::function<void()> goBack) {
  constexpr float Moment = 1.5f;
  // The back key works from now on; only the button waits for the delay.
  onBack = std::move(goBack);
  cancelDelay = engine::DelayedCall(*this, Moment, [this] { wayOut->SetActive(true); });
}

bool TransitionFade::HandleBackEvent() {
  // Read before goBack runs, because goBack may call Hide, which switches the block off. The
  // exchange clears onBack first, so a second press cannot cancel twice.
  const bool isCovered = block->IsActive();
  if (const auto goBack = std::exchange(onBack, nullptr)) {
    AudioController::PlayShotWithLoad(AudioConstant::SfxBack);
    goBack();
  }
  return isCovered;
}

void TransitionFade::Hide(std::function<void()> prepareEnd) {
  // Withdraws the offer first, so that neither the back key nor a late button can cancel a load
  // that has ended.
  onBack = nullptr;
  cancelDelay.Kill();
  wayOut->SetActive(false);
  float remaining = 0;
  if (animSeq.IsPlaying()) {
    // Called 0.1 s into the 0.3 s fade, Hide finds 0.2 s remaining. The new sequence spends that
    // time before prepareEnd and the fade back.
    remaining = animSeq.GetDuration() - animSeq.GetElapsed();
    animSeq.Complete(true);
  }
  DizozIvi::SetActiveVirtual(block, false);
  Dialog<>::CloseAllDialogs();
  animSeq = engine::Sequence(*this);
  if (remaining > 0) {
    animSeq.Append(Tween::Fade(*whiteImage, 1, remaining).SetEase(Ease::OutSine));
  }
  if (prepareEnd) animSeq.AppendCallback(std::move(prepareEnd));
  animSeq.Append(Tween::Fade(*whiteImage, 0, 0.9f));
}

}  // namespace racer::core
