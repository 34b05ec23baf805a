/*
 * Passes updates, showing and hiding on to the unlocked controls. The shared state is
 * activeOperates: InitView fills it, the tracked athlete's finish empties it, and OnRunResumed
 * fills it again. An empty list therefore switches the controls off without destroying them.
 */
#include "race/hud/player_operate_view.h"

#include "race/hud/player_operates.h"
#include "race/hud/run_view_handler.h"
#include "race/units/game_core_manager.h"
#include "ui/widgets/canvas_group_fade.h"

namespace racer::race {

RACER_COMPONENT(PlayerOperateView);
RACER_COMPONENT(PlayerOperateMove);

namespace {

constexpr float FadeSeconds = 0.25f;

bool IsTracked(const AthleteUnitFullData& fullData) {
  return fullData.Data && fullData.Data->UnitId == GameCoreManager::Instance().GetTrackedUnit();
}

}  // namespace

void PlayerOperateView::InitView() {
  FindActiveOperates();
  for (const auto& operate : activeOperates) {
    operate->Init();
    operate->GetObject().SetActive(true);
  }
}

void PlayerOperateView::FindActiveOperates() {
  activeOperates.clear();
  for (const auto& operate : operates) {
    if (operate->Unlocked()) activeOperates.push_back(operate);
  }
}

void PlayerOperateView::ShowView() {
  GetObject().SetActive(true);
  // A fade that is still running would work against the new one.
  fade.Kill();
  fade = ui::SetCanvasGroupActiveAnim(*canvasGroup, true, FadeSeconds, engine::Ease::Linear);
  for (const auto& operate : activeOperates) operate->OnViewShow();
}

void PlayerOperateView::HideView() {
  fade.Kill();
  fade = ui::SetCanvasGroupActiveAnim(*canvasGroup, false, FadeSeconds, engine::Ease::Linear);
  for (const auto& operate : activeOperates) operate->OnViewHide();
}

void PlayerOperateView::OnUpdateOperate() {
  if (!Active) return;
  for (const auto& operate : activeOperates) operate->UpdateOperate();
}

void PlayerOperateView::FixedUpdateOperate() {
  if (!Active) return;
  for (const auto& operate : activeOperates) operate->FixedUpdateOperate();
}

// Stops the controls even if Active is false, because AnimalsRunUIContent has already hidden this
// view.
void PlayerOperateView::OnReachFinish(const AthleteUnitFullData& fullData) {
  // Rivals that finish leave the controls on.
  if (!IsTracked(fullData)) return;
  for (const auto& operate : activeOperates) operate->Stop();
  // From here on, updates, showing and hiding reach no control until the list is filled again.
  activeOperates.clear();
}

void PlayerOperateView::OnRunResumed(const AthleteUnitFullData& fullData) {
  // If the list is not empty, the controls were not stopped and there is nothing to restore.
  if (!IsTracked(fullData) || !activeOperates.empty()) return;
  // Fills the list before the view is shown, so that ShowView can notify the controls. Init is not
  // called again, because the whistle would then add its event listeners twice.
  FindActiveOperates();
  if (auto* views = GetObject().GetComponentInParent<RunViewHandler>()) views->ShowView();
}

}  // namespace racer::race
