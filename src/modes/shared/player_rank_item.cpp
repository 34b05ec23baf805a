/*
 * Fills a player's row in a ranking and opens that player's card on a tap. Setup writes rank and
 * score first, then the parts that need user data, and keeps the user ID for OnClick.
 */
#include "modes/shared/player_rank_item.h"

#include "core/kits/collection_kit.h"
#include "net/copy/transfer.h"
#include "social/hub/hub_screens.h"

namespace racer::modes {

RACER_COMPONENT(RankPlace);
RACER_COMPONENT(PlayerRankItem);

void RankPlace::SetRank(std::int32_t rank) {
  // Ranks count from 1, icons from 0. With three icons, rank 3 uses index 2, while rank 4 and rank
  // 0 have no icon and appear as text.
  const bool hasIcon = core::CollectionKit::IsSafeRange(rankSprites, rank - 1);
  rankIcon->GetObject().SetActive(hasIcon);
  rankText->GetObject().SetActive(!hasIcon);
  if (hasIcon) {
    rankIcon->SetIcon(rankSprites[rank - 1]);
  } else {
    rankText->SetStyle(rank < 100 ? "heading" : "label");
    rankText->SetText(rank < 1 ? "--" : std::to_string(rank));
  }
}

void PlayerRankItem::Setup(const pb::RankUserInfo& data) {
  place->SetRank(data.rank());
  scoreText->SetText(std::to_string(data.score()));
  if (!data.has_userinfo()) return;
  const auto user = net::Transfer::Adapt<net::LocalUser>(data.userinfo());
  userId = user.UserID;
  playerName->SetText(user.GetDisplayName());
  picture->Setup(user);
  SetClan(data.userinfo());
  if (stageItem) stageItem->Setup(data.userinfo().pvpstage());
}

void PlayerRankItem::SetClan(const pb::UserInfo& user) {
  // Hiding the whole block means that name and icon need no reset for a player without a clan.
  clanInfo->SetActive(user.has_groupinfo());
  if (!user.has_groupinfo()) return;
  clanName->SetText(user.groupinfo().groupname());
  clanIcon->Setup(user.groupinfo().faceurl());
}

void PlayerRankItem::OnClick() {
  core::Open<social::PlayerInfoDialog>(social::PlayerInfoContext{{}, userId});
}

}  // namespace racer::modes
