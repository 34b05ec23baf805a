/*
 * Shows and hides a panel through its canvas group alone, so a hidden panel's object stays active.
 */
#include "home/panels/home_panel.h"

#include "engine/ui/canvas_group.h"

namespace racer::home {

void HomePanelBase::OnCreated() {
  canvasGroup = &GetObject().GetOrAddComponent<engine::CanvasGroup>();
}

// The context is stored before Open, so that opening can read it; null clears the previous one.
void HomePanelBase::ShowWithContext(std::shared_ptr<MainPanelData> context) {
  Context = std::move(context);
  Open();
}

void HomePanelBase::Open() { SetShown(true); }
void HomePanelBase::OnHide() { SetShown(false); }

void HomePanelBase::SetShown(bool isShown) {
  canvasGroup->SetAlpha(isShown ? 1 : 0);
  canvasGroup->isInteractable = isShown;
  canvasGroup->blocksTouches = isShown;
}

}  // namespace racer::home
