/*
 * Tabs are hidden by making their canvas group transparent and untouchable; nothing here
 * deactivates the object.
 */
#include "ui/home/home_panel.h"

#include "core/events/event_bus.h"
#include "engine/ui/canvas_group.h"
#include "ui/home/home_events.h"
#include "ui/widgets/dot_animation_pro.h"

namespace racer::ui {

RACER_COMPONENT(HomePanel);

void HomePanelBase::OnCreated() {
  canvasGroup = &GetObject().GetOrAddComponent<engine::CanvasGroup>();
}

void HomePanelBase::ShowWithContext(std::shared_ptr<MainPanelData> context) {
  // Must be stored before Open, whose overrides may read it through GetContext. A null context
  // replaces the earlier one too.
  Context = std::move(context);
  Open();
}

void HomePanelBase::Open() { SetShown(true); }
void HomePanelBase::OnHide() { SetShown(false); }

// Needs the canvas group from OnCreated, so a tab can't be opened earlier.
void HomePanelBase::SetShown(bool isShown) {
  canvasGroup->SetAlpha(isShown ? 1 : 0);
  canvasGroup->isInteractable = isShown;
  canvasGroup->blocksTouches = isShown;
}

void HomePanel::OnHide() {
  HomePanelBase::OnHide();
  core::Bus().Publish(EventLivingRoomHidden{});
}

void HomePanel::PlayOpenAnim() {
  for (const auto& anim : uiAnims) anim->ShowAnim();
}

}  // namespace racer::ui
