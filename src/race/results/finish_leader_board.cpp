/*
 * Fills and animates one row of the finish list, and creates new rows from a prefab. Setup parks
 * the row's content off to the side, the text methods fill it there, and ItemDoMove slides it to x
 * 0, so a row that is never moved stays out of place.
 */
#include "race/results/finish_leader_board.h"

#include "core/kits/collection_kit.h"
#include "engine/scene/copy.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/shape.h"
#include "roster/athletes/athlete_utils.h"
#include "social/profile/avatar_util.h"
#include "ui/items/res_display_handler.h"

namespace racer::race {

RACER_COMPONENT(LeaderBoardItem);
RACER_COMPONENT(FinishLeaderBoardScroll);

using core::CollectionKit;

void LeaderBoardItem::Setup(int rank, bool playerSelf) {
  content->SetAnchoredX(ItemInitialPos);
  selfBg->SetActive(playerSelf);
  panelBg->SetStyle(CollectionKit::GetElementSafe(itemBgStyles, playerSelf));
  // Ranks count from 1 and the list from 0. With three icons, rank 3 shows rankIcons[2], while
  // rank 4 asks for index 3, which is out of range, and shows the number instead.
  const bool hasIcon = CollectionKit::IsSafeRange(rankIcons, rank - 1);
  rankIcon->GetObject().SetActive(hasIcon);
  rankScoreText->GetObject().SetActive(!hasIcon);
  if (hasIcon) {
    rankIcon->SetIcon(rankIcons[rank - 1]);
  } else {
    rankScoreText->SetText(std::to_string(rank));
  }
}

void LeaderBoardItem::SetText(int aniId, int skin, const std::string& aniName, int power,
                              int powerLv, bool) {
  SetAvatarIcon(aniId, skin);
  powerLvIcon->SetIcon(roster::AthleteUtils::GetPowerLvIcon(powerLv));
  playerName->SetText(aniName.empty() ? ui::ResDisplayHandler::GetNameText(aniId) : aniName);
  powerText->SetText(std::to_string(power));
}

// Shows the portrait of the skin or, if it has none, of the species.
void LeaderBoardItem::SetAvatarIcon(int aniId, int skin) {
  const std::string ofSkin = social::AvatarUtil::GetAthleteAvatarPath(skin);
  const bool hasIcon = engine::FindIconLook(ofSkin) != nullptr;
  animalIcon->SetIcon(hasIcon ? ofSkin : social::AvatarUtil::GetAthleteAvatarPath(aniId));
}

void LeaderBoardItem::SetPortrait(const std::string& icon) { animalIcon->SetIcon(icon); }

void LeaderBoardItem::SetExtraText(const std::string& extraInfoStr) {
  extraInfo->GetObject().SetActive(!extraInfoStr.empty());
  extraInfo->SetText(extraInfoStr);
}

// OutBack carries the row slightly past 0 before it settles there.
void LeaderBoardItem::ItemDoMove() {
  engine::Tween::AnchoredMoveX(*content, 0, MoveBgDuration).SetEase(engine::Ease::OutBack);
}

// The new row becomes a child of the content and is returned unfilled.
LeaderBoardItem& FinishLeaderBoardScroll::InstanceItem() {
  return engine::Instantiate(*itemPrefab, &content->GetObject()).Require<LeaderBoardItem>();
}

}  // namespace racer::race
