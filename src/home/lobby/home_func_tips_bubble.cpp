/*
 * Handles the entries of the shortcut bubble. Each click hides the bubble and then opens a dialog
 * or a tab. Tabs go through GoTo(), which checks the lock and returns the panel for further steps
 * such as scrolling.
 */
#include "home/lobby/home_func_tips_bubble.h"

#include "home/lobby/home_tab_controller.h"
#include "modes/pvp/pvp_screens.h"
#include "progression/unlock/unlock_check.h"
#include "social/hub/home_tab_social_dialog.h"

namespace racer::home {

RACER_COMPONENT(HomeFuncTipsBubble);

using net::ModuleType;

void HomeFuncTipsBubble::OnFuncEntryClick() { GoTo(ModuleType::Activity); }

void HomeFuncTipsBubble::OnRankClick() {
  bubble->HideTips();
  core::Open<modes::PvpRankListDialog>();
}

void HomeFuncTipsBubble::OnFriendsClick() {
  // Scrolls only if the tab really opened, since GoTo() may return null.
  if (ui::HomePanelBase* const social = GoTo(ModuleType::WholeSocial)) {
    social->ScrollTo(static_cast<int>(social::SocialTabType::FriendsPage));
  }
}

// Returns null if the tab is locked, and tells the player what unlocks it.
ui::HomePanelBase* HomeFuncTipsBubble::GoTo(ModuleType tab) {
  bubble->HideTips();
  auto* const tabs = GetComponentInParent<HomeTabController>();
  if (!tabs || !progression::UnlockCheck::MayEnter(tab)) return nullptr;
  // Shown before GetPanel(), so the caller receives the panel of the tab that is now open.
  tabs->ShowPanel(tab, true, nullptr);
  return tabs->GetPanel(tab);
}

}  // namespace racer::home
