#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "athletes/widgets/athlete_cell.h"
#include "athletes/widgets/select_athlete_control.h"
#include "engine/tween/tween.h"

namespace racer::engine {
class LayoutElement;
class ListView;
}  // namespace racer::engine

namespace racer::athletes {

// A cell for an athlete to choose, or for a species that the player does not have yet. Template:
// athletes/select_cell.
class SelectAthleteItem : public AthleteCell {
 public:
  using ClickAction = std::function<void(SelectAthleteControl&)>;
  ClickAction click;

  void Setup(std::shared_ptr<SelectAthleteControl> entry);
  // Shows the values after a successful star-up.
  void ShowChange(std::int32_t combatPower, std::int32_t star);

  void OnClick();
  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void ShowOwned(const roster::AthleteInfo& athlete);
  void ShowNotOwned();
  void ShowMarks();
  void SetTips();
  void SetRotateAnim();

  engine::Ref<engine::RectTransform> detailRect;  // wiggles if the athlete is recommended
  engine::Ref<engine::SceneObject> select, selectMask, tick;
  engine::Ref<engine::Icon> selectIcon;
  engine::Ref<engine::SceneObject> homeIcon, sleepObj, redDotNew, owned;
  engine::Ref<engine::Text> scoreNum, nameText;
  engine::Ref<engine::RectTransform> tip;
  bool showMask = true, showRedDot = true;
  bool showTick = true;  // on chosen athletes

  std::shared_ptr<SelectAthleteControl> iData;
  engine::Vector2 tipPos{0};
  engine::Tween tipTween, rotateTween;

  BOOST_DESCRIBE_CLASS(SelectAthleteItem, (AthleteCell), (OnClick), (),
                       (detailRect, select, selectMask, tick, selectIcon, homeIcon, sleepObj,
                        redDotNew, owned, scoreNum, nameText, tip, showMask, showRedDot, showTick))
};

// A list of athletes to choose from. Its ListView has select cells. With a LayoutElement, it is as
// wide as its cells if there is room for them.
class AthleteSelectPanelOsa : public engine::Component {
 public:
  using Items = std::vector<std::shared_ptr<SelectAthleteControl>>;

  SelectAthleteItem::ClickAction ItemCLick;

  void SetItems(Items value, bool keepsPlace = false);
  const Items& GetItems() const { return items; }
  // Updates the entry's cell if it is on the screen.
  void Refresh(const SelectAthleteControl& entry);
  // Scrolls to the start of the list, or to the entry if it would not be visible there.
  void Reveal(const SelectAthleteControl& entry);

 private:
  void FitCells(engine::LayoutElement& size);
  int Find(const SelectAthleteControl& entry) const;  // -1: not in the list
  void OnRowMade(engine::SceneObject& row);
  void ShowRow(engine::SceneObject& row, int item);

  engine::Ref<engine::ListView> list;
  Items items;

  BOOST_DESCRIBE_CLASS(AthleteSelectPanelOsa, (Component), (), (), (list))
};

}  // namespace racer::athletes
