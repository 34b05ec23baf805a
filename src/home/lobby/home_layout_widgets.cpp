/*
 * Shows or hides the lobby's entry widgets by unlock state and opens their dialogs on a click.
 * HomeLayoutControl passes Setup() and Refresh() on to the widgets below it. The claw and style
 * widgets extend the common refresh with a red dot that depends on CouldCost().
 */
#include "home/lobby/home_layout_widgets.h"

#include "athletes/boutique/boutique_mgr.h"
#include "athletes/boutique/boutique_screens.h"
#include "athletes/capture/capture_by_random.h"
#include "athletes/capture/capture_screens.h"
#include "core/events/event_bus.h"
#include "modes/pvp/pvp_screens.h"
#include "progression/unlock/unlock_check.h"

namespace racer::home {

RACER_COMPONENT(HomeLayoutCommon);
RACER_COMPONENT(HomeLayoutClaw);
RACER_COMPONENT(HomeLayoutStyle);
RACER_COMPONENT(HomeLayoutRank);
RACER_COMPONENT(HomeLayoutControl);

void HomeLayoutCommon::OnCreated() {
  core::Bus().Subscribe<economy::EventBalanceChanged>(
      engine::Bind<&HomeLayoutCommon::OnBalance>(this));
}

void HomeLayoutCommon::Refresh() {
  modelObj->SetActive(progression::UnlockCheck::ModelUnlock(module));
}

void HomeLayoutClaw::OnBtnClick() {
  core::Open<athletes::CaptureGachaDialog>(athletes::CaptureGachaCtx{});
}
void HomeLayoutClaw::Refresh() {
  // The base class sets the visibility of the model, and the red dot is updated on top of that.
  HomeLayoutCommon::Refresh();
  redDot->SetActive(athletes::CaptureByRandom::CouldCost());
}

void HomeLayoutStyle::Refresh() {
  HomeLayoutCommon::Refresh();
  redDot->SetActive(athletes::BoutiqueMgr::CouldCost());
}

void HomeLayoutStyle::OnBtnClick() {
  core::Open<athletes::BoutiqueDialog>(athletes::BoutiqueCtx{});
}

void HomeLayoutRank::OnBtnClick() { core::Open<modes::PvpRankTabsDialog>(); }

void HomeLayoutControl::Setup() {
  for (auto* item : GetComponentsInChildren<ui::HomeLayoutBase>()) item->Setup();
}

// Refreshes parents first, because they may activate their children.
void HomeLayoutControl::Refresh() {
  for (auto* item : GetComponentsInChildren<ui::HomeLayoutBase>(true)) {
    // Tested inside the loop, so a child activated by its parent earlier in the same pass is
    // refreshed as well. The cast to a reference throws if a HomeLayoutBase is not also a
    // Component.
    if (dynamic_cast<Component&>(*item).IsActiveAndEnabled()) item->Refresh();
  }
}

}  // namespace racer::home
