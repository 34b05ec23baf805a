/*
 * Turns a rank or a range of ranks into text. Single ranks from 1 to 3 also get the medal
 * background, unless hideTopRankingBg is set.
 */
#include "social/profile/user_ranking_index.h"

#include "core/kits/string_kit.h"

namespace racer::social {

using core::StringKit;

RACER_COMPONENT(UserRankingIndex);

void UserRankingIndex::SetRanking(std::int32_t rank) {
  constexpr std::int32_t LastMedal = 3;
  if (rank < 1) return Show("-", false);
  Show(std::to_string(rank), rank <= LastMedal && !hideTopRankingBg);
}

void UserRankingIndex::SetRanking(std::int32_t startRank, std::int32_t endRank) {
  // Equal ends count as a single rank: 2 to 2 is shown as "2" and can have the medal background.
  if (startRank == endRank) return SetRanking(startRank);
  Show(endRank <= 0 ? StringKit::NumberFormat(startRank - 1) + "+"
                    : StringKit::NumberFormat(startRank) + "-" + StringKit::NumberFormat(endRank),
       false);
}

void UserRankingIndex::SetRankingBgActive(bool active) {
  if (rankingBg) rankingBg->SetActive(active);
}

void UserRankingIndex::Show(const std::string& words, bool hasMedal) {
  SetRankingBgActive(hasMedal);
  rankingText->SetText(words);
}

}  // namespace racer::social
