/*
 * Shows an athlete's badges as a compact row of medals. The panel creates pooled cells for the
 * athlete's slots, and each cell shows a medal, a free place or a lock. The panel also listens for
 * badge updates, and it opens the full badge list for the athlete it was last set up with.
 */
#include "athletes/badges/athlete_badge_panel.h"

#include "athletes/badges/badge_config.h"
#include "athletes/badges/badge_screens.h"
#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/athlete_utils.h"

namespace racer::athletes {

using roster::AthleteUtils;

RACER_COMPONENT(BadgeMedal);
RACER_COMPONENT(AthleteBadgeItem);
RACER_COMPONENT(AthleteBadgePanel);

void BadgeMedal::ShowBadge(std::int32_t badgeId) {
  constexpr std::array faces{"paper", "grass", "sky", "grape", "sun"};  // by rarity
  const auto* const badge = engine::FindValue(GetBadges().BadgeCfg, badgeId);
  // An unknown id leaves the medal as it was.
  if (!badge) return;
  const auto& [id, rarity, stat] = *badge;
  // Rarities outside the list use its nearest end: 7 gives "sun".
  medal->SetStyle(fmt::format("stage {}", faces.at(std::clamp(rarity, 0, 4))));
  // Rarity 2 and stat 4 give icon 24.
  icon->SetIcon(AthleteUtils::GetBadgeIcon(stat + rarity * 10));
}

void AthleteBadgeItem::Setup(std::int32_t badgeId) {
  medalImg->GetObject().SetActive(badgeId > Free);
  unlockImg->SetActive(badgeId == Free);
  lockImg->SetActive(badgeId == Locked);
  if (badgeId > Free) medalImg->ShowBadge(badgeId);
}

void AthleteBadgePanel::OnCreated() {
  core::Context::Services<roster::Athlete>().Listener.AthleteUpdateBadge +=
      engine::Bind<&AthleteBadgePanel::OnUpdateBadge>(this);
}

void AthleteBadgePanel::Setup(std::int32_t athId) {
  id = athId;
  const auto athlete = core::Context::Services<roster::Athlete>().Find(id);
  if (!athlete) return;
  const roster::BadgeInfo& info = athlete->BadgeInfo;
  lockTip->SetActive(info.UnlockBadge == 0);
  btnObj->SetActive(info.UnlockBadge > 0);
  stars->SetText(AthleteUtils::GetStars(AthleteUtils::GetStarOfBadgePlace(1)));
  if (!items) items.emplace(itemPerb);
  // Without an unlocked place there are no cells, only the tip. Otherwise there is room for every
  // badge, even if there are more than MaxBadgeCnt.
  const int count =
      info.UnlockBadge == 0 ? 0 : std::max(static_cast<int>(info.Badge.size()), info.MaxBadgeCnt);
  const auto cells = items->InstantiateAll(count, *itemParent);
  // Fills the cells from the end, so that the first badge is next to the button.
  for (int i = 0; i < count; ++i) {
    const bool isTaken = i < std::ssize(info.Badge);
    // With four cells, one badge and two unlocked places, cell 3 shows the badge, cell 2 is free,
    // and cells 1 and 0 are locked.
    cells[count - 1 - i]->Setup(isTaken                ? info.Badge[i]
                                : i < info.UnlockBadge ? AthleteBadgeItem::Free
                                                       : AthleteBadgeItem::Locked);
  }
}

void AthleteBadgePanel::ShowDetaill() {
  core::Open<AthleteBadgeListDialog>(AthleteBadgeListCtx{{}, id});
}

}  // namespace racer::athletes
