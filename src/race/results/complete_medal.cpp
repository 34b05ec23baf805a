/*
 * Shows a rank as up to three texts with a medal, and switches on one of two sound objects. A rank
 * of 0 or less counts as unknown: the texts are those of an empty Rank.
 */
#include "race/results/complete_medal.h"

#include "core/kits/collection_kit.h"
#include "core/kits/text_kit.h"
#include "engine/render/texture.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "race/units/game_core_setting.h"

namespace racer::race {

RACER_COMPONENT(CompleteMedal);

void CompleteMedal::SetRank(int rank) {
  // Without isKnown, rank 0 would pass the upper limit and count as a win.
  const bool isKnown = rank > 0, isWin = isKnown && rank <= GameCoreSetting::VictoryRanking;
  const core::TextKit::Rank text = isKnown ? core::TextKit::GetRank(rank) : core::TextKit::Rank();
  rankPrefixText->SetText(text.beginning);
  rankPrefixText->GetObject().SetActive(!text.beginning.empty());
  rankText->SetText(text.number);
  rankSuffixText->SetText(text.ending);
  winSound->SetActive(isWin);
  fineSound->SetActive(!isWin);
  // Rank 1 takes sprite 0. An unknown rank passes an index just past the end, so GetElementSafe
  // has to pick the sprite, as it does for ranks beyond the list.
  rankIcon->SetSprite(core::CollectionKit::GetElementSafe(
      rankSprites, isKnown ? rank - 1 : static_cast<int>(rankSprites.size())));
  // Centers the icon if there is no text beside it.
  if (!isKnown) rankIcon->GetRect().SetAnchoredX(0);
}

}  // namespace racer::race
