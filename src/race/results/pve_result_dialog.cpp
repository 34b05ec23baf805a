/*
 * Plays the banner's animation and closes the dialog when both the animation and the race result
 * are done, in whichever order they come. Both paths lead to OnAnimComplete, which may therefore
 * run twice: once too early, and again when the result arrives.
 */
#include "race/results/pve_result_dialog.h"

#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "race/flow/game_flow_manager.h"

namespace racer::race {

RACER_COMPONENT(PveResultDialog);

using engine::Ease;
using engine::Tween;

void PveResultDialog::OnCreated() {
  core::Bus().Subscribe<core::EventReceiveFinishResult>(
      engine::Bind<&PveResultDialog::OnReceiveFinishResult>(this));
}

// The callbacks of the sequence use this dialog, so none may run after it is gone.
void PveResultDialog::OnDestroyed() { animSeq.Kill(); }

void PveResultDialog::Show() {
  Dialog::Show();
  PlayFinishAnim();
}

void PveResultDialog::PlayFinishAnim() {
  // Read before the banner is raised by 10, because the drop has to end here.
  const engine::Vector3 place = finishRect->GetLocalPosition();
  finishRect->SetLocalPosition(place + engine::Vector3(0, 10, 0));
  finishRect->SetLocalScale(1.3f);
  finishRect->GetObject().SetActive(false);
  animSeq = engine::Sequence(*this)
                .AppendInterval(0.5f)
                .AppendCallback([this] { finishRect->GetObject().SetActive(true); })
                .Append(Tween::Scale(*finishRect, 0.8f, 0.3f).SetEase(Ease::InBack))
                .Join(Tween::LocalMove(*finishRect, place, 0.3f).SetEase(Ease::InBack))
                .AppendInterval(0.25f)
                .OnComplete([this] { OnAnimComplete(); });
}

void PveResultDialog::OnAnimComplete() {
  animComplete = true;
  if (!GameFlowManager::Instance().ReceivedFinishResult()) return;
  // Taken out first, so that it can be called after Close without touching the dialog's context.
  const auto onClose = std::move(dialogContext.OnClose);
  Close();
  if (onClose) onClose();
  core::AudioController::StopMusicFade();
}

void PveResultDialog::OnReceiveFinishResult(const core::EventReceiveFinishResult&) {
  if (animComplete) OnAnimComplete();
}

}  // namespace racer::race
