#pragma once

#include "athletes/widgets/athlete_cell.h"
#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "roster/athletes/athlete_utils.h"

namespace racer::engine {
class ListView;
}

namespace racer::home {

struct LayoutListItemVm {
  std::int32_t AthleteId = 0;
  bool Selected = false;
};

// An athlete in the list. Template: home/layout_cell.
class LayoutAthListItem : public athletes::AthleteCell {
 public:
  std::function<void()> ClickAction;

  void Setup(const LayoutListItemVm& data);
  void OnClick() { ClickAction(); }

 private:
  engine::Ref<engine::SceneObject> selectBox, selectMask;
  engine::Ref<engine::Text> power;

  BOOST_DESCRIBE_CLASS(LayoutAthListItem, (AthleteCell), (OnClick), (),
                       (selectBox, selectMask, power))
};

// Lets the player choose who lives in the home: at least one athlete, and at most
// HubCfg::MaxAnimals.
class LayoutAthListDialog : public core::Dialog<> {
 public:
  void Show() override;
  void NextSort();
  void OnConfirm();
  // Resets the furniture after asking for confirmation.
  void OnResetClick();

 protected:
  void OnShowComplete() override { ShowAthleteList(); }

 private:
  void ShowAthleteList(bool keepsPlace = false);
  void FollowRoster();
  void SetSelectNum();
  void SetSortType();
  void OnRowMade(engine::SceneObject& row);
  void ShowRow(engine::SceneObject& row, int item);
  void ItemClick(int item);

  engine::Ref<engine::Text> sortText, topText;
  engine::Ref<engine::ListView> list;
  int sortType = 0;
  engine::OrderedSet<std::int32_t> selected;
  std::vector<LayoutListItemVm> dataList;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(LayoutAthListDialog, (Dialog<>), (NextSort, OnConfirm, OnResetClick), (),
                       (sortText, topText, list))
};

}  // namespace racer::home
