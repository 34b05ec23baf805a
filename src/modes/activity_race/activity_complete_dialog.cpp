/*
 * Builds the result screen of an activity race from the finish result in the dialog context. Each
 * settlement condition gives one star, and the sets of stars held before and after the race decide
 * which are lit and which are new.
 */
#include "modes/activity_race/activity_complete_dialog.h"

#include "engine/data/assets.h"
#include "engine/render/texture.h"
#include "engine/text/text.h"

namespace racer::modes {

void ActivityCompleteDialog::Show() {
  RaceCompleteDialog::Show();
  SetPanel([this] { SetStarView(); });
  newBestObj->SetActive(dialogContext.FinishResult->ActivityChange.NewRecord);
}

std::int32_t ActivityCompleteDialog::CountMedals() const {
  return static_cast<std::int32_t>(dialogContext.SettlementCond.size());
}

void ActivityCompleteDialog::SetStarView() {
  const progression::ActivityChange& change = dialogContext.FinishResult->ActivityChange;
  std::vector<race::CompleteStarVm> stars;
  // Medal numbers start at 1, but the conditions are indexed from 0. With three conditions, a
  // current set {1, 2} and a last set {1}, stars 1 and 2 are enabled and only star 2 is new.
  for (std::int32_t number = 1; number <= CountMedals(); ++number) {
    const bool isHeld = change.CurStarHashSet.contains(number);
    stars.push_back(
        {.StarEnable = isHeld,
         .StarSprite = engine::FindAsset<engine::Sprite>(fmt::format("medal/{}", number)),
         .DescTxt = race::SettlementCndUtil::GetDesc(dialogContext.SettlementCond[number - 1]),
         .NewStar = isHeld && !change.LastStarHashSet.contains(number)});
  }
  starView->Setup(stars);
  engine::Tween anim = starView->ShowStarAnim();
  OnStarAnim(anim);
}

}  // namespace racer::modes
