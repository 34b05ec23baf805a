#include "race/results/complete_medal.h"

#include "core/kits/collection_kit.h"
#include "core/kits/text_kit.h"
#include "engine/render/texture.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"

namespace racer::race {

RACER_COMPONENT(CompleteMedal);

void CompleteMedal::SetRank(int rank) {
  rankText->SetText(std::to_string(rank));
  rankSuffixText->SetText(core::TextKit::GetRankEnding(rank));
  rankIcon->SetSprite(core::CollectionKit::GetElementSafe(rankSprites, std::max(rank, 1) - 1));
}

}  // namespace racer::race
