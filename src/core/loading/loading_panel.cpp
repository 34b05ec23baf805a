/*
 * Shows one shared loading panel, created from a template when no instance exists and kept under
 * the persistent root. isShowLoading guards the static calls: StartLoading sets it, and OnDisabled
 * clears it once EndLoading deactivates the object.
 */
#include "core/loading/loading_panel.h"

#include "core/dialog/dialog.h"
#include "core/screen/ui_camera.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "engine/scene/scene.h"

namespace racer::core {

RACER_COMPONENT(LoadingPanel);

void LoadingPanel::StartLoading(bool hideBg, bool hideProgress, LoadingUiType type) {
  // A second start changes nothing, not even the look.
  if (isShowLoading) return;
  engine::Ref<LoadingPanel> panel = Instance();
  if (!panel) {
    const auto* source = engine::FindTemplate<LoadingPanel>("Loading/LoadingPanel");
    if (!source) return;
    panel = &engine::Instantiate(*source, &engine::Scene::Instance().GetPersistentRoot());
  }
  panel->GetObject().SetActive(true);
  isShowLoading = true;
  const auto camera = UICamera::Current;
  // Set on every start, since the reused panel may meet another current camera.
  panel->canvas->camera = camera ? camera->UiCam : nullptr;
  panel->canvas->SetSortingLayer("UI");
  panel->loadingObj->SetLoadingUiType(type);
  panel->SetBgVisible(hideBg);
  panel->HideProgress(hideProgress);
}

void LoadingPanel::EndLoading() {
  if (isShowLoading && Instance()) Instance()->GetObject().SetActive(false);
}

bool LoadingPanel::HandleBackEvent() {
  const Dialog<>* const top = Dialog<>::GetTop();
  // With equal orders the dialog wins and the result is false.
  return isShowLoading && (!top || top->GetCanvas().GetOrder() < Instance()->canvas->GetOrder());
}

void LoadingPanel::SetBgVisible(bool hideBg) { background->SetAlpha(hideBg ? 0 : backgroundAlpha); }
void LoadingPanel::HideProgress(bool hide) { loadingObj->GetObject().SetActive(!hide); }

}  // namespace racer::core
