#include "race/results/complete_medal.h"

#include "core/kits/collection_kit.h"
#include "engine/render/texture.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"

namespace racer::race {

RACER_COMPONENT(CompleteMedal);

void CompleteMedal::SetRank(int rank) {
  static const std::vector<std::string> rankSuffix{"st", "nd", "rd", "th"};
  rankText->SetText(std::to_string(rank));
  rankSuffixText->SetText(core::CollectionKit::GetElementSafe(rankSuffix, rank - 1));
  rankIcon->SetSprite(core::CollectionKit::GetElementSafe(rankSprites, rank - 1));
}

}  // namespace racer::race
