/*
 * Fills the road's list, sets up the background to match and plays the entry animation. Show
 * collects the config rows and gives the list its callbacks before it sets a count, then turns the
 * list's touches off until OnEnterAnimEnd. Vm.DisplayedClaimIndex decides which rows look claimed,
 * while clicks go by the manager's own state; the claim and state events bring the displayed index
 * up to date. The scroll buttons compare currentIndex with the visible rows.
 */
#include "progression/career_road/career_road_panel.h"

#include "core/events/event_bus.h"
#include "core/kits/dizoz_ivi.h"
#include "core/services/context.h"
#include "engine/base/log.h"
#include "progression/career_road/career_road_mgr.h"
#include "progression/stages/stage_handler.h"
#include "progression/stages/stage_screens.h"

namespace racer::progression {

using core::Context;
using engine::Bind;

RACER_COMPONENT(CareerRoadPanel);

namespace {

constexpr float ScrollTime = 0.55f;
constexpr float EnterPlace = 0.9f;  // how far down the view the target row ends, from 0 to 1

CareerRoadMgr& GetManager() { return Context::Services<CareerRoadMgr>(); }

}  // namespace

void CareerRoadPanel::Show(CareerRoadPanelVm vm) {
  Vm = std::move(vm);
  Context::Services<CareerRoadMgr>().Listener.OnRewardClaim +=
      Bind<&CareerRoadPanel::OnRewardClaim>(this);
  core::Bus().Subscribe(Bind<&CareerRoadPanel::OnStateReceived>(this));
  ListRows();
  SetupBg();
  adapter->pickTemplate = Bind<&CareerRoadPanel::PickTemplate>(this);
  adapter->getLength = Bind<&CareerRoadPanel::GetLength>(this);
  adapter->bind = Bind<&CareerRoadPanel::ShowRow>(this);
  OnScrollSliderSize();  // hides both buttons; the road does not scroll if the player is at an end
  // For an empty list, CalculateRealIndex would return -1, so this leaves before touches are
  // turned off and before any animation needs a row.
  if (dataList.empty()) return adapter->SetCount(0);
  adapterCanvas->blocksTouches = false;
  roadBg->GetBgSlider().SetExp(Vm.BeforeExp);
  currentIndex = CalculateRealIndex(true);
  PlayEnterAnimations();
}

// The position in `styles` doubles as the index of the list's template, so the two must keep the
// same order.
int CareerRoadPanel::GetStyle(const CareerRoadCfg& row) const {
  const auto style = std::ranges::find(styles, row.StyleId);
  return style == styles.end() ? -1 : static_cast<int>(style - styles.begin());
}

// Needs a row that has a style, since -1 would index the templates. Rows in dataList qualify
// because ListRows drops the others.
const CareerRoadCellView& CareerRoadPanel::GetCellView(const CareerRoadCfg& row) const {
  return adapter->templates[GetStyle(row)]->Require<CareerRoadCellView>();
}

void CareerRoadPanel::ListRows() {
  dataList.clear();
  for (const CareerRoadCfg& row : CareerRoadHandler::GetCfg().CareerRoadCfg) {
    if (GetStyle(row) >= 0) {
      // Inserting at the front reverses the table: rows A, B, C become C, B, A. The pointers refer
      // to the table's own rows, so they last only as long as it does.
      dataList.insert(dataList.begin(), &row);
    } else {
      engine::LogWarning(fmt::format("The career road has no rows of style \"{}\"", row.StyleId));
    }
  }
}

void CareerRoadPanel::SetupBg() {
  std::vector<CareerRoadBgVm::Row> rows;
  // Walks from the bottom row up, against the order of dataList. The heights come from
  // CalRectHeight, as in GetLength, so that the background lines up with the list.
  for (auto row = dataList.rbegin(); row != dataList.rend(); ++row) {
    const CareerRoadCellView& view = GetCellView(**row);
    rows.push_back({*row, view.CalRectHeight(**row), view.GetExpAnchoredY()});
  }
  const engine::Vector4 insets = adapter->padding;
  roadBg->Setup(CareerRoadBgVm::Create(rows, CareerRoadHandler::GetCfg().CareerRoadColorCfg,
                                       insets.w, insets.y, adapter->spacing));
}

// Climbs from the last index. With rows of 200, 100 and 0 trophies and CurExp 150, it passes 0 and
// 100 and returns index 0. With CurExp 100 it returns index 1, because a row that is just reached
// does not count as passed. The top row is returned even if CurExp is beyond it.
int CareerRoadPanel::CalculateRealIndex(bool ignoreRewards) const {
  int place = static_cast<int>(dataList.size()) - 1;
  while (place > 0 && dataList[place]->Trophy < Vm.CurExp &&
         (ignoreRewards || !GetManager().CellClaimable(dataList[place]->Index))) {
    --place;
  }
  return place;
}

void CareerRoadPanel::PlayEnterAnimations() {
  constexpr float GrowthTime = 1;
  const int count = static_cast<int>(dataList.size()), last = count - 1;
  // Aims one row below the lowest row not passed, or at that row itself if it is the last.
  // Claimable rewards count here, unlike for currentIndex, so the road may open further down than
  // the player's trophies.
  const int target = std::min(CalculateRealIndex(false) + 1, last);
  if (Vm.CurExp != Vm.BeforeExp) {
    adapter->SetCountAt(count, target, EnterPlace, 1);
    return roadBg->GetBgSlider().SmoothScrollTo(Vm.CurExp, Vm.AnimDelay, GrowthTime,
                                                [this] { OnEnterAnimEnd(); });
  }
  // Starts up to two rows below the target to leave a short way to scroll. With 10 rows and target
  // 5, it starts at 7; with target 8, at 9.
  adapter->SetCountAt(count, std::min(target + 2, last), EnterPlace, 1);
  adapter->ScrollTo(target, ScrollTime, EnterPlace, 1).OnComplete([this] { OnEnterAnimEnd(); });
}

void CareerRoadPanel::OnEnterAnimEnd() {
  adapterCanvas->blocksTouches = true;
  if (StageHandler::StagePromotion(Vm.BeforeExp, Vm.CurExp)) {
    core::Open<StagePromotionDialog>(StagePromotionCtx{{}, Vm.BeforeExp, Vm.CurExp});
  }
}

void CareerRoadPanel::OnScrollSliderSize() {
  const int first = adapter->GetFirstVisible(), last = adapter->GetLastVisible();
  const bool isAbove = currentIndex < first;
  // Needs the check of `first`: if both ends were -1, `last < currentIndex` would hold for index 0
  // and show the bottom button.
  const bool isBelow = first >= 0 && last < currentIndex;
  core::DizozIvi::SetCanvasGroupActive(*topButton, isAbove);
  core::DizozIvi::SetCanvasGroupActive(*bottomButton, isBelow);
}

void CareerRoadPanel::OnClickScrollToCurrent() {
  adapter->ScrollTo(currentIndex, ScrollTime, 0.5f, 0.5f);
}

void CareerRoadPanel::ShowRow(engine::SceneObject& object, int item) {
  const CareerRoadCfg& row = *dataList[item];
  auto& view = object.Require<CareerRoadCellView>();
  view.onCellClick = [this, &row] { OnClickCell(row); };
  // Uses the displayed index, not the manager's, so that a row can still look unclaimed until its
  // claim is shown.
  view.Setup(row, CareerRoadMgr::GetRewardStatus(row.Index, Vm.DisplayedClaimIndex,
                                                 GetManager().GetAllowClaimIndex()));
}

void CareerRoadPanel::OnClickCell(const CareerRoadCfg& row) {
  if (GetManager().CellClaimable(row.Index)) GetManager().ClaimReq(row.Index);
  if (row.RedirectType == ui::RedirectType::None) return;
  const auto* const redirects = Context::FindService<ui::RedirectManager>();
  if (redirects && !redirects->CheckUnlocked(row.RedirectType)) return;
  // A copy, because Vm goes away with the panel. After the call, only locals and the config row
  // are used.
  const auto close = Vm.CloseAction;  // closing destroys this panel
  close();
  if (redirects) redirects->DoRedirect(row.RedirectType);
}

// Updates the rows, because rewards that were claimed just before the connection dropped must not
// look claimable.
void CareerRoadPanel::OnStateReceived(const core::EventStateReceived&) {
  Vm.DisplayedClaimIndex = GetManager().GetClaimIndex();
  adapter->Refresh();
}

void CareerRoadPanel::OnRewardClaim(std::int32_t index) {
  // Claiming a row includes those before it: going from 2 to 5 animates rows 3, 4 and 5. Rows out
  // of view get the new status when ShowRow binds them.
  const std::int32_t before = std::exchange(Vm.DisplayedClaimIndex, index);
  for (const auto& shown : adapter->GetRows()) {
    const std::int32_t row = dataList[shown.item]->Index;
    if (row > before && row <= index) shown.object->Require<CareerRoadCellView>().PlayClaimAnim();
  }
}

}  // namespace racer::progression
