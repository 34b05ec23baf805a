/*
 * Opens and animates the views that cover matchmaking. Each ShowDialog wraps its arguments in a
 * context, opens the dialog and returns it as an IMatchView, through which MatchLoading drives it.
 * StartNowMatchDialog and CloudMatchDialog animate the sub scene's camera, and skip those moves if
 * there is none. CloudMatchDialog keeps its entry and exit moves in one tween, animSeq, so
 * starting one ends the other.
 */
#include "race/flow/match_dialogs.h"

#include "core/loading/transitions.h"
#include "core/screen/sub_scene.h"
#include "engine/render/camera.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/sub_scene_athlete.h"

namespace racer::race {

RACER_COMPONENT(StartNowMatchDialog);
RACER_COMPONENT(WaitingMatchDialog);
RACER_COMPONENT(CloudMatchDialog);

using core::TransitionCloud;
using engine::Ease;
using engine::Tween;
using engine::Vector3;

namespace {

engine::Camera* GetSubSceneCamera() {
  const auto subScenes = core::SubSceneManager::Instance();
  return subScenes ? subScenes->GetCamera() : nullptr;
}

template <class TDialog, class Context>
IMatchView* OpenView(Context context) {
  // The cast keeps null as null, so callers must check the result before they use it.
  return dynamic_cast<IMatchView*>(core::Open<TDialog>(std::move(context)));
}

}  // namespace

IMatchView* StartNowMatchDialog::ShowDialog() {
  return OpenView<StartNowMatchDialog>(StartNowMatchContext());
}

void StartNowMatchDialog::Show() {
  MatchDialogBase::Show();
  engine::Camera* camera = GetSubSceneCamera();
  if (!camera) return;
  // The target is relative to the current size: a camera at 2 ends at 3 after two seconds.
  engine::Sequence(*this).Append(
      Tween::OrthographicSize(*camera, camera->orthographicSize + 1, 2).SetEase(Ease::InSine));
}

IMatchView* WaitingMatchDialog::ShowDialog(std::vector<std::string> tips,
                                           std::vector<core::RewardData> selectItems) {
  return OpenView<WaitingMatchDialog>(
      WaitingMatchContext{{}, std::move(tips), std::move(selectItems)});
}

void WaitingMatchDialog::Show() {
  MatchDialogBase::Show();
  auto* panel = GetObject().GetComponentInChildren<IMatchingPanel>(true);
  // The panel gets its data only here, after the base has shown the dialog. A dialog without a
  // panel drops the tips and items.
  if (panel) panel->Show(dialogContext.Tips, dialogContext.SelectItems);
}

IMatchView* CloudMatchDialog::ShowDialog(bool cloudImmediately) {
  return OpenView<CloudMatchDialog>(CloudMatchContext{{}, cloudImmediately});
}

// Draws the dialog just above the clouds.
void CloudMatchDialog::SetCanvas() {
  const auto clouds = TransitionCloud::Instance();
  if (!clouds) return MatchDialogBase::SetCanvas();
  // Takes over the camera and sorting layer as well, because orders compare only within the same
  // layer. With the clouds at order 10, the dialog gets 11.
  GetCanvas().camera = clouds->GetCanvas().camera;
  GetCanvas().SetSortingLayer(clouds->GetCanvas().GetSortingLayer());
  GetCanvas().SetOrder(clouds->GetCanvas().GetOrder() + 1);
}

void CloudMatchDialog::Show() {
  MatchDialogBase::Show();
  // If the clouds come at once, they appear with a duration of 0 and the camera stays put.
  // Otherwise they come in only when CloseViewAsync runs.
  if (!dialogContext.CloudImmediately) {
    PlayEnterAnim();
  } else if (const auto clouds = TransitionCloud::Instance()) {
    clouds->Show(0);
  }
}

void CloudMatchDialog::PlayEnterAnim() {
  engine::Camera* camera = GetSubSceneCamera();
  if (!camera) return;
  // Ends earlier tweens on the camera's transform, which would otherwise pull it elsewhere during
  // the move.
  Tween::KillAll(camera->GetTransform());
  animSeq.Kill();
  animSeq =
      engine::Sequence(*this)
          .Append(Tween::LocalMove(*camera, {0, 3, 14}, cameraMoveTime).SetEase(Ease::InOutSine))
          .Join(Tween::LocalRotate(*camera, {13, 180, 0}, cameraMoveTime).SetEase(Ease::InOutSine))
          .Join(Tween::OrthographicSize(*camera, 2, cameraMoveTime).SetEase(Ease::InOutSine));
  const auto showcase = roster::SubSceneAthlete::Instance();
  if (!showcase || showcase->RunBases.empty() || !showcase->RunBases.front()) return;
  const engine::Ref<roster::SoldierRunBase> athlete = showcase->RunBases.front();
  animSeq.Join(Tween::LocalRotate(*athlete, Vector3(0), cameraMoveTime));
  // The athlete may be gone when the move ends, half a second later, so the callback checks the
  // reference again.
  animSeq.OnComplete([athlete] {
    if (!athlete || !athlete->anim) return;
    athlete->anim->RandomIdle();
    athlete->anim->StartRandomIdleCoroutine();
  });
}

void CloudMatchDialog::OnClosed() {
  // Killing the sequence also runs the OnKill set in CloseViewAsync, so a close from elsewhere
  // still releases whoever awaits it.
  animSeq.Kill();
  if (const auto clouds = TransitionCloud::Instance()) clouds->Hide();
}

engine::Completion<> CloudMatchDialog::CloseViewAsync() {
  if (dialogContext.CloudImmediately) return MatchDialogBase::CloseViewAsync();
  engine::Completion<> closed;
  animSeq.Kill();
  animSeq = engine::Sequence(*this);
  engine::Camera* camera = GetSubSceneCamera();
  // With a camera, it rises for 0.2 s, then the clouds start while it sinks for 0.2 s, and a pause
  // of 0.2 s follows. The dialog closes at 0.6 s, just as the clouds' 0.4 s are over. Without a
  // camera, the callback and the pause remain, so the completion still arrives.
  if (camera) {
    animSeq.Append(Tween::LocalMove(*camera, {0, 3.2f, 14}, animalMoveTime).SetEase(Ease::InSine));
  }
  animSeq.AppendCallback([] {
    if (const auto clouds = TransitionCloud::Instance()) clouds->Show(cloudMoveTime);
  });
  if (camera) {
    animSeq.Append(Tween::LocalMove(*camera, {0, -2, 14}, animalMoveTime).SetEase(Ease::Linear));
  }
  animSeq.AppendInterval(animalMoveTime);
  // Reports the end in OnKill, which also runs if the dialog closes early. Otherwise the race flow
  // would wait forever.
  animSeq.OnComplete([this] { Close(); }).OnKill([closed]() mutable { closed.Set(); });
  return closed;
}

}  // namespace racer::race
