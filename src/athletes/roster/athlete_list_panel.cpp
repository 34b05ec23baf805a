#include "athletes/roster/athlete_list_panel.h"

#include "core/kits/text_kit.h"
#include "core/services/context.h"
#include "core/settings/player_prefs.h"
#include "engine/data/localisation.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/shape.h"
#include "engine/widgets/list_view.h"
#include "roster/athletes/athlete.h"
#include "ui/widgets/animated_button.h"

namespace racer::athletes {

using core::CPlayerPrefs;
using engine::Localise;
using roster::AthleteUtils;

RACER_COMPONENT(AthleteListItem);
RACER_COMPONENT(AthleteListPanel);

void AthleteListItem::Setup(const AthleteListItemVm& item) {
  AniData = item;
  selectBox->SetActive(item.Selected);
  const roster::Athlete& roster = core::Context::Services<roster::Athlete>();
  redDotNew->SetActive(showRedDot && roster.NewAthlete.contains(item.AthleteId));
  SetGuide(item.GuideType, item.GuideStep);
  const auto athlete = roster.Find(item.AthleteId);
  if (!athlete) return;
  ShowAthlete(*athlete);
  aniName->SetText(Localise("value", athlete->BasicInfo.CombatPower / 100));
}

void AthleteListItem::OnClick() {
  if (ClickAction) ClickAction(AniData);
}

void AthleteListPanel::OnCreated() {
  list->rowMade += engine::Bind<&AthleteListPanel::OnRowMade>(this);
  list->bind = engine::Bind<&AthleteListPanel::ShowRow>(this);
}

void AthleteListPanel::ShowRoster() {
  SortList = std::make_shared<List>();
  for (const auto& [id, athlete] : core::Context::Services<roster::Athlete>().AthleteInfoDict) {
    SortList->push_back(athlete);
  }
  sortType = CPlayerPrefs::GetInt(AthleteUtils::SortKey);
  ShowAthleteList(true);
}

void AthleteListPanel::ShowAthleteList(bool keepsPlace) {
  sortText->SetText(AthleteUtils::GetSortName(static_cast<roster::AthleteSortType>(sortType)));
  SortList = std::make_shared<List>(
      AthleteUtils::GetSortedAth(*SortList, static_cast<roster::AthleteSortType>(sortType)));
  list->SetCount(static_cast<int>(SortList->size()), keepsPlace);
  topText->SetText(core::TextKit::FormatWithLabel("label_owned", std::to_string(SortList->size())));
}

void AthleteListPanel::NextSort() {
  sortType = (sortType + 1) % AthleteUtils::SortTypes;
  CPlayerPrefs::SetInt(AthleteUtils::SortKey, sortType);
  ShowAthleteList(false);
}

void AthleteListPanel::OnRowMade(engine::SceneObject& row) {
  row.Require<AthleteListItem>().ClickAction = [this](const AthleteListItemVm& item) {
    if (onItemClick) onItemClick(item.AthleteId);
  };
}

void AthleteListPanel::ShowRow(engine::SceneObject& row, int item) {
  row.Require<AthleteListItem>().Setup({.AthleteId = (*SortList)[item]->Id});
}

// Makes the visible cells appear row by row.
void AthleteListPanel::PopIn() {
  int place = 0;
  for (const auto& row : list->GetRows()) {
    const float delay = 0.03f * static_cast<float>(place++ / list->columns);
    row.object->GetTransform().SetLocalScale(0.6f);
    engine::Tween::Scale(*row.object, 1, 0.2f).SetEase(engine::Ease::OutBack).SetDelay(delay);
  }
}

}  // namespace racer::athletes
