/*
 * Opens the road with the values the caller put into the dialog context, filling gaps from the
 * player's current state, and hands them to the panel. Closing by the panel's action or by the
 * back event takes the same path, so the rewards fly in both cases.
 */
#include "progression/career_road/career_road_dialog.h"

#include "core/services/context.h"
#include "economy/resources/res_anim_handler.h"
#include "net/analytics/page_open_report.h"
#include "progression/career_road/career_road_mgr.h"
#include "progression/career_road/career_road_panel.h"
#include "progression/guide/guide_manager.h"
#include "progression/stages/stage_handler.h"

namespace racer::progression {

using core::Context;

RACER_COMPONENT(CareerRoadDialog);

void CareerRoadDialog::Show() {
  Dialog::Show();
  net::PageOpenReport::Report(net::PageOpenEvent::CareerRoad);
  CareerRoadPanelVm vm;
  vm.CurExp = StageHandler::Trophy();
  // -1 means that the caller gave no earlier count. Both counts are then equal, so there is no
  // progress between them to show.
  vm.BeforeExp = dialogContext.BeforeExp == -1 ? vm.CurExp : dialogContext.BeforeExp;
  vm.AnimDelay = dialogContext.AnimDelay;
  vm.DisplayedClaimIndex = dialogContext.DisplayedClaimIndex == -1
                               ? Context::Services<CareerRoadMgr>().GetClaimIndex()
                               : dialogContext.DisplayedClaimIndex;
  vm.CloseAction = [this] { OnCloseClick(); };
  playerLevelPanel->Show(std::move(vm));
}

void CareerRoadDialog::OnCloseClick() {
  // Copied before Close, so that the animation does not depend on the dialog's context afterwards.
  const std::vector<core::RewardData> rewards = dialogContext.GrowthAnimRewards;
  Close();
  if (auto* const guide = Context::FindService<GuideManager>()) guide->IsRatingDue = true;
  economy::ResAnimHandler::ShowAnim(rewards, pb::ResourceAnimationNone);
}

bool CareerRoadDialog::HandleBackEvent() {
  OnCloseClick();
  return true;
}

}  // namespace racer::progression
