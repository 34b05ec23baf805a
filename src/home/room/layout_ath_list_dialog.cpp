/*
 * Lets the player edit a copy of the home's list of athletes, which reaches HubManager only
 * through OnConfirm. `selected` is the current choice, and `dataList` holds the rows in the order
 * shown. ShowAthleteList builds the rows from the choice, ItemClick changes both together, and the
 * list view fetches rows by index through ShowRow. When the roster changes, FollowRoster drops
 * athletes who are gone from the choice and builds the rows again.
 */
#include "home/room/layout_ath_list_dialog.h"

#include <algorithm>

#include "core/dialog/ask_to_confirm.h"
#include "core/kits/text_kit.h"
#include "core/services/context.h"
#include "core/settings/player_prefs.h"
#include "engine/data/localisation.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"
#include "engine/widgets/list_view.h"
#include "home/hub/hub_manager.h"
#include "roster/athletes/athlete.h"
#include "ui/widgets/animated_button.h"

namespace racer::home {

using core::Context;
using engine::Localise;
using roster::AthleteSortType;
using roster::AthleteUtils;

RACER_COMPONENT(LayoutAthListItem);
RACER_COMPONENT(LayoutAthListDialog);

void LayoutAthListItem::Setup(const LayoutListItemVm& data) {
  selectBox->SetActive(data.Selected);
  selectMask->SetActive(data.Selected);
  const auto athlete = Context::Services<roster::Athlete>().Find(data.AthleteId);
  // If the athlete is gone, only the selection marks change and the rest of the cell stays as it
  // was.
  if (!athlete) return;
  ShowAthlete(*athlete);
  // A CombatPower of 12300 is passed on as 123.
  power->SetText(Localise("value", athlete->BasicInfo.CombatPower / 100));
}

void LayoutAthListDialog::Show() {
  Dialog::Show();
  // A copy, so closing the dialog without confirming leaves the home as it was.
  selected = Context::Services<HubManager>().HubData->AthleteLayout;
  sortType = core::CPlayerPrefs::GetInt(AthleteUtils::SortKey);
  // Both handlers must be in place before the list gets its first count, which happens in
  // OnShowComplete.
  list->rowMade += engine::Bind<&LayoutAthListDialog::OnRowMade>(this);
  list->bind = engine::Bind<&LayoutAthListDialog::ShowRow>(this);
  SetSelectNum();
  SetSortType();
  auto& roster = Context::Services<roster::Athlete>().Listener;
  refresh.Follow(*this, [this] { FollowRoster(); });
  refresh.Follow(roster.AthleteAdded);
  refresh.Follow(roster.AthleteDeleted);
  refresh.Follow(roster.AthleteInfoChange);
}

void LayoutAthListDialog::FollowRoster() {
  // Goes through the rows, not through `selected`, because erasing from a set while looping over
  // it would break the loop. The rows were built before the change, so they still name athletes
  // who have left.
  for (const LayoutListItemVm& one : dataList) {
    if (!Context::Services<roster::Athlete>().Find(one.AthleteId)) selected.erase(one.AthleteId);
  }
  SetSelectNum();
  SetSortType();
  ShowAthleteList(true);
}

void LayoutAthListDialog::SetSelectNum() {
  topText->SetText(core::TextKit::FormatWithLabel(
      "label_home_edit_selected",
      fmt::format("{}/{}", selected.size(), Context::Services<HubManager>().HubCfg->MaxAnimals)));
}

void LayoutAthListDialog::SetSortType() {
  sortText->SetText(AthleteUtils::GetSortName(static_cast<AthleteSortType>(sortType)));
}

// Lists the selected athletes first. Both groups keep the player's sort order.
void LayoutAthListDialog::ShowAthleteList(bool keepsPlace) {
  AthleteUtils::List roster;
  for (const auto& [id, athlete] : Context::Services<roster::Athlete>().AthleteInfoDict) {
    roster.push_back(athlete);
  }
  dataList.clear();
  for (const auto& athlete :
       AthleteUtils::GetSortedAth(std::move(roster), static_cast<AthleteSortType>(sortType))) {
    dataList.push_back({athlete->Id, selected.contains(athlete->Id)});
  }
  // If the sorted order is 103, 203, 303, 403 and the player has chosen 203 and 403, the list
  // shows 203, 403, 103, 303. An unstable partition could mix up the order within the groups.
  std::ranges::stable_partition(dataList, &LayoutListItemVm::Selected);
  list->SetCount(static_cast<int>(dataList.size()), keepsPlace);
}

void LayoutAthListDialog::NextSort() {
  // Wraps around: with three sort types, 2 is followed by 0.
  sortType = (sortType + 1) % AthleteUtils::SortTypes;
  core::CPlayerPrefs::SetInt(AthleteUtils::SortKey, sortType);
  SetSortType();
  ShowAthleteList();
}

void LayoutAthListDialog::OnRowMade(engine::SceneObject& row) {
  // Finds the row's item at the time of the tap, because the same row object can show different
  // items over time. An index stored here would go stale.
  row.Require<LayoutAthListItem>().ClickAction = [this, &row] {
    for (const auto& shown : list->GetRows()) {
      if (shown.object == &row) return ItemClick(shown.item);
    }
  };
}

void LayoutAthListDialog::ShowRow(engine::SceneObject& row, int item) {
  row.Require<LayoutAthListItem>().Setup(dataList.at(item));
}

void LayoutAthListDialog::ItemClick(int item) {
  LayoutListItemVm& data = dataList.at(item);
  const auto most = Context::Services<HubManager>().HubCfg->MaxAnimals;
  // The last selected athlete cannot be deselected, and no one can be added at the limit. With 12
  // of 12 selected, a tap on an unselected row does nothing, while a tap on a selected one leaves
  // 11.
  if (data.Selected ? selected.size() == 1 : std::ssize(selected) >= most) return;
  data.Selected = !data.Selected;
  if (data.Selected) {
    selected.insert(data.AthleteId);
  } else {
    selected.erase(data.AthleteId);
  }
  SetSelectNum();
  // Redraws just this row. It moves to its new group only when ShowAthleteList runs again, so rows
  // do not jump while the player taps.
  list->Refresh(item);
}

void LayoutAthListDialog::OnConfirm() {
  auto& hub = Context::Services<HubManager>();
  const auto& living = hub.HubData->AthleteLayout;
  // With equal sizes, finding every resident in `selected` proves the sets equal. Without the size
  // test, adding 203 to a home of 103 would pass as no change.
  const bool isSame = living.size() == selected.size() &&
                      std::ranges::all_of(living, [&](auto id) { return selected.contains(id); });
  if (!isSame) hub.SaveAthlete(selected);
  Close();
}

void LayoutAthListDialog::OnResetClick() {
  // The callback looks up the manager when it runs and captures nothing, so it does not depend on
  // this dialog still being open.
  core::AskToConfirm(Localise("label_confirm"), Localise("label_reset_home"),
                     [] { Context::Services<HubManager>().ResetHub(); });
}

}  // namespace racer::home
