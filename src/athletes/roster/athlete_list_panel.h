#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "athletes/widgets/athlete_cell.h"
#include "roster/athletes/athlete_utils.h"

namespace racer::engine {
class ListView;
}

namespace racer::athletes {

struct AthleteListItemVm {
  std::int32_t AthleteId = 0;
  bool Selected = false;
  net::GuidePipelineType GuideType = net::GuidePipelineType::None;  // guide that points here
  int GuideStep = 0;
};

// An athlete in the list. Template: athletes/list_cell.
class AthleteListItem : public AthleteCell {
 public:
  std::function<void(const AthleteListItemVm&)> ClickAction;

  void Setup(const AthleteListItemVm& item);
  void OnClick();

 private:
  engine::Ref<engine::SceneObject> selectBox, redDotNew;
  engine::Ref<engine::Text> aniName;  // the combat power
  bool showRedDot = true;
  AthleteListItemVm AniData;

  BOOST_DESCRIBE_CLASS(AthleteListItem, (AthleteCell), (OnClick), (),
                       (selectBox, redDotNew, aniName, showRedDot))
};

// All of the player's athletes, in the sort order that was last selected here or at home.
class AthleteListPanel : public engine::Component {
 public:
  using List = roster::AthleteUtils::List;

  // The athletes as shown. Passed to the details, so that the player steps through the same order.
  std::shared_ptr<List> SortList;
  std::function<void(std::int32_t athleteId)> onItemClick;

  void ShowRoster();
  void PopIn();
  void NextSort();

  void OnCreated() override;

 private:
  void ShowAthleteList(bool keepsPlace);
  void OnRowMade(engine::SceneObject& row);
  void ShowRow(engine::SceneObject& row, int item);

  engine::Ref<engine::Text> sortText, topText;
  engine::Ref<engine::ListView> list;
  int sortType = 0;

  BOOST_DESCRIBE_CLASS(AthleteListPanel, (Component), (NextSort), (), (sortText, topText, list))
};

}  // namespace racer::athletes
