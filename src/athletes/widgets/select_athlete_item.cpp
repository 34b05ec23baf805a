/*
 * Shows entries for choosing an athlete in a list whose cells can be set up repeatedly. The panel
 * owns the entries through shared pointers, binds them to rows by index and passes clicks on to
 * its own callback. Owners change an entry in place and then call Refresh with the same object to
 * update its cell. Setup therefore sets or resets each part, including the animations, so nothing
 * remains of the previous entry.
 */
#include "athletes/widgets/select_athlete_item.h"

#include "core/kits/string_kit.h"
#include "core/services/context.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/shape.h"
#include "engine/widgets/list_view.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/athlete_utils.h"
#include "ui/items/res_display_handler.h"
#include "ui/widgets/animated_button.h"

namespace racer::athletes {

using engine::Ease;
using engine::Endless;
using engine::LoopType;
using engine::Tween;

RACER_COMPONENT(SelectAthleteItem);
RACER_COMPONENT(AthleteSelectPanelOsa);

// The resting place of the tip, which SetTips needs because its animation moves the tip.
void SelectAthleteItem::OnCreated() { tipPos = tip->GetAnchoredPosition(); }

void SelectAthleteItem::OnDestroyed() {
  AthleteCell::OnDestroyed();
  tipTween.Kill();
  rotateTween.Kill();
}

void SelectAthleteItem::Setup(std::shared_ptr<SelectAthleteControl> entry) {
  iData = std::move(entry);
  sleepObj->SetActive(iData->Sleep);
  homeIcon->SetActive(iData->Home);
  // The id of a species isn't looked up, because it doesn't identify an athlete of the player.
  const auto athlete =
      iData->IsAthleteId ? core::Context::Services<roster::Athlete>().Find(iData->Id) : nullptr;
  athlete ? ShowOwned(*athlete) : ShowNotOwned();
  // Must follow ShowOwned or ShowNotOwned, because it may hide the red dot that they set.
  ShowMarks();
  SetTips();
  SetRotateAnim();
  SetGuide(iData->GuideType, iData->GuideStep);
}

void SelectAthleteItem::ShowOwned(const roster::AthleteInfo& athlete) {
  ShowAthlete(athlete);
  owned->SetActive(true);
  nameText->GetObject().SetActive(false);
  redDotNew->SetActive(showRedDot &&
                       core::Context::Services<roster::Athlete>().NewAthlete.contains(athlete.Id));
  scoreNum->GetObject().SetActive(!iData->Sleep);
  scoreNum->SetText(core::StringKit::NumberFormat(athlete.BasicInfo.CombatPower / 100));
}

void SelectAthleteItem::ShowNotOwned() {
  ShowPicture(ui::ResDisplayHandler::IconAddress(iData->Id), iData->Id);
  // Trait 0 hides the trait of an athlete that the cell showed before.
  ShowTrait(0);
  owned->SetActive(false);
  redDotNew->SetActive(false);
  nameText->GetObject().SetActive(true);
  nameText->SetText(ui::ResDisplayHandler::GetNameText(iData->Id));
}

// Changes only what is displayed, not the entry or the athlete, so the next Setup replaces these
// values.
void SelectAthleteItem::ShowChange(std::int32_t combatPower, std::int32_t star) {
  scoreNum->SetText(core::StringKit::NumberFormat(combatPower / 100));
  ShowStars(star);
  // The grade is looked up with the undivided power: 12345 is displayed as 123, but the range is
  // found for 12345. Without a matching range, the old grade stays.
  const net::PowerLvRangeCfg* grade = roster::AthleteUtils::GetPowerLvRangeCfg(combatPower);
  if (grade) ShowGrade(grade->Icon);
}

// A masked entry of type Chosen gets the tick, if ticks are on, and never the mask. A masked entry
// of type NotOwned gets the mask and the icon instead.
void SelectAthleteItem::ShowMarks() {
  const bool isMasked = showMask && iData->SelectMask;
  const bool isChosen = iData->SelectType == SelectAthleteControl::Chosen;
  select->SetActive(showMask && iData->SelectBorder);
  const bool isTicked = isMasked && isChosen && showTick;
  tick->SetActive(isTicked);
  if (isTicked || iData->Home) redDotNew->SetActive(false);  // all are in the same corner
  selectMask->SetActive(isMasked && !isChosen);
  selectIcon->GetObject().SetActive(iData->SelectType == SelectAthleteControl::NotOwned);
}

void SelectAthleteItem::SetTips() {
  tipTween.Kill();
  tip->GetObject().SetActive(iData->RecommendTip);
  if (!iData->RecommendTip) return;
  // The stopped animation may have left the tip up to 10 units higher, and a new one would start
  // from there.
  tip->SetAnchoredPosition(tipPos);
  tipTween = Tween::AnchoredMoveY(*tip, tipPos.y + 10, 0.5f)
                 .SetEase(Ease::OutCubic)
                 .SetLoops(Endless, LoopType::BackAndForth);
}

void SelectAthleteItem::SetRotateAnim() {
  rotateTween.Kill();
  // A selected entry stays still even if it is recommended.
  const bool wiggles = iData->RecommendRotateAnim && !iData->SelectBorder;
  // Sets one end of the swing, from -2 to 2 degrees, or straightens a cell that swung for its
  // previous entry.
  detailRect->SetLocalEuler({0, 0, wiggles ? -2.0f : 0.0f});
  if (!wiggles) return;
  rotateTween = Tween::LocalRotate(*detailRect, {0, 0, 2}, 0.25f)
                    .SetEase(Ease::InOutSine)
                    .SetLoops(Endless, LoopType::BackAndForth);
}

void SelectAthleteItem::OnClick() {
  if (click && iData) click(*iData);
}

void AthleteSelectPanelOsa::SetItems(Items value, bool keepsPlace) {
  items = std::move(value);
  // Done just once, because adding the handler again would make it run several times for each row.
  // Both must be in place before SetCount asks for rows.
  if (!list->bind) {
    list->rowMade += engine::Bind<&AthleteSelectPanelOsa::OnRowMade>(this);
    list->bind = engine::Bind<&AthleteSelectPanelOsa::ShowRow>(this);
  }
  list->SetCount(static_cast<int>(items.size()), keepsPlace);
  if (auto* const size = GetComponent<engine::LayoutElement>()) FitCells(*size);
}

// Takes effect at once, because a guide may point at one of the cells.
void AthleteSelectPanelOsa::FitCells(engine::LayoutElement& size) {
  const float before = GetRect().GetSize().x;
  size.SetPreferredWidth(list->GetScroll().content->GetSize().x);
  // Without this, the size read below would still be the old one.
  engine::RebuildLayout(*GetObject().GetParent()->GetRect());
  if (GetRect().GetSize().x != before) list->Refresh();
}

int AthleteSelectPanelOsa::Find(const SelectAthleteControl& entry) const {
  // Compares addresses, so a copy with equal values isn't found. Callers must pass an object from
  // the list.
  const auto found =
      std::ranges::find_if(items, [&](const auto& item) { return item.get() == &entry; });
  return found == items.end() ? -1 : static_cast<int>(found - items.begin());
}

void AthleteSelectPanelOsa::Refresh(const SelectAthleteControl& entry) {
  if (const int item = Find(entry); item >= 0) list->Refresh(item);
}

void AthleteSelectPanelOsa::Reveal(const SelectAthleteControl& entry) {
  const int item = Find(entry);
  if (item < 0) return;
  // With a padding of 20, an item that starts 300 after the first and is 100 long ends at 420. A
  // viewport of 400 scrolls to it, but one of 500 already shows it from the start of the list, so
  // the list goes there.
  const float end =
      list->padding.x + list->GetStart(item) - list->GetStart(0) + list->GetLength(item);
  const bool isFurther = end > list->GetScroll().GetViewport().GetSize().x;
  list->JumpTo(isFurther ? item : 0, 0.5f, 0.5f);
}

void AthleteSelectPanelOsa::OnRowMade(engine::SceneObject& row) {
  row.Require<SelectAthleteItem>().click = [this](SelectAthleteControl& entry) {
    // Read at the time of the click, so the owner can set or replace the callback after the rows
    // are made.
    if (ItemCLick) ItemCLick(entry);
  };
}

void AthleteSelectPanelOsa::ShowRow(engine::SceneObject& row, int item) {
  row.Require<SelectAthleteItem>().Setup(items[item]);
}

}  // namespace racer::athletes
