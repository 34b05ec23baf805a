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
  const core::TextKit::Rank text = core::TextKit::GetRank(rank);
  rankPrefixText->SetText(text.beginning);
  rankPrefixText->GetObject().SetActive(!text.beginning.empty());
  rankText->SetText(text.number);
  rankSuffixText->SetText(text.ending);
  winSound->SetActive(rank <= GameCoreSetting::VictoryRanking);
  fineSound->SetActive(rank > GameCoreSetting::VictoryRanking);
  rankIcon->SetSprite(core::CollectionKit::GetElementSafe(rankSprites, std::max(rank, 1) - 1));
}

}  // namespace racer::race
