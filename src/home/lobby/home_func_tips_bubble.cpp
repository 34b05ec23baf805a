#include "home/lobby/home_func_tips_bubble.h"

#include "core/dialog/tips_dialog.h"
#include "engine/data/localisation.h"
#include "modes/pvp/pvp_screens.h"

namespace racer::home {

RACER_COMPONENT(HomeFuncTipsBubble);

void HomeFuncTipsBubble::OnFuncEntryClick() {
  core::TipsDialog::ShowDialog(engine::Localise("label_coming_soon"));
}

void HomeFuncTipsBubble::OnRankClick() {
  bubble->HideTips();
  core::Open<modes::PvpRankListDialog>();
}

void HomeFuncTipsBubble::OnFriendsClick() {
  bubble->HideTips();
  core::TipsDialog::ShowDialog(engine::Localise("label_coming_soon"));
}

}  // namespace racer::home
