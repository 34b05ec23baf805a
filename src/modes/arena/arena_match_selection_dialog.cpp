/*
 * Shows the available opponents as cards, and lets the player choose one or request others. The
 * dialog gives its panel a function that closes it. The panel draws from the manager's
 * ArenaMatchData, first in Setup and again after EventArenaMatchList. A click travels from the
 * card to the panel, which opens the attack dialog and then closes this one. A refresh is
 * subtracted at once and given back if the request fails.
 */
#include "modes/arena/arena_match_selection_dialog.h"

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "modes/arena/arena_manager.h"
#include "modes/arena/arena_power_level.h"
#include "modes/arena/arena_stage_item.h"
#include "net/push/ws_client_events.h"
#include "roster/model/portrait.h"
#include "social/profile/user_head_frame.h"
#include "ui/images/image_util.h"

namespace racer::modes {

RACER_COMPONENT(ArenaMatchCompetitorItem);
RACER_COMPONENT(ArenaMatchSelectionPanel);
RACER_COMPONENT(ArenaMatchSelectionDialog);

namespace {

ArenaManager& GetArena() { return core::Context::Services<ArenaManager>(); }

}  // namespace

void ArenaMatchCompetitorItem::Setup(ArenaMatchCompetitorItemVm vm) {
  // Stored first, because `opponent` has to refer to the card's own copy and not to the moved
  // parameter.
  viewModule = std::move(vm);
  const ArenaMatchOpponent& opponent = viewModule.Opponent;
  userName->Setup(opponent.UserInfo);
  if (const auto* grade = ArenaUtil::GetAvgPowerAssetPath(ArenaUtil::CalAvgPower(opponent)))
    stageIcon->SetSprite(&ui::ImageUtil::GetAssetIcon(grade->AvgBanner));
  powerLevel->Setup(opponent.AthleteLayout);
  userStageItem->UpdateInfo(opponent.Score);
  userStageItem->SetProgressText(std::to_string(opponent.Score));
  // The number of images is fixed, while lineups vary. With 5 images and 3 athletes, the last 2
  // are hidden; athletes beyond the last image are not shown. Active images are switched on
  // explicitly, because a reused card may have hidden them.
  for (std::size_t i = 0; i < userHeadList.size(); ++i) {
    const bool isThere = i < opponent.AthleteLayout.size();
    userHeadList[i]->GetObject().SetActive(isThere);
    if (!isThere) continue;
    const roster::AthleteInfo& athlete = *opponent.AthleteLayout[i];
    userHeadList[i]->SetSprite(&ui::ImageUtil::GetAssetIcon(
        roster::GetPortrait(athlete.BasicInfo.ModelId, athlete.SkinId, athlete.GetFashionDict())));
  }
}

void ArenaMatchCompetitorItem::OnClick() {
  if (viewModule.OnClick) viewModule.OnClick(viewModule.Opponent);
}

void ArenaMatchSelectionPanel::OnCreated() {
  core::Bus().Subscribe(engine::Bind<&ArenaMatchSelectionPanel::OnCompetitorResp>(this));
}

void ArenaMatchSelectionPanel::Setup(std::function<void()> onClose) {
  toClose = std::move(onClose);
  SetUserPowerLevel();
  UpdateRefreshCount(GetArena().ArenaMatchData.RefreshLeftCount);
  SetCompetitor(GetArena().ArenaMatchData);
}

// Shows the power of the player's lineup for comparison. Hides it from players who never attacked,
// because they have no lineup yet.
void ArenaMatchSelectionPanel::SetUserPowerLevel() {
  const ArenaLayoutData& layouts = GetArena().ArenaData.LayoutData;
  const auto* const power = engine::FindValue(layouts.LayoutPower, ArenaLayoutType::Attack);
  const auto* const line = engine::FindValue(layouts.LayoutData, ArenaLayoutType::Attack);
  // Power alone does not prove that there is a lineup: ArenaSync empties LayoutData but keeps old
  // entries in LayoutPower. FindValue is used for both, so that looking does not add an entry.
  const bool isKnown = power && line && *power > PowerToShowUserPowerLevel;
  userPower->SetActive(isKnown);
  if (isKnown) userPowerLevel->Setup(*line);
}

void ArenaMatchSelectionPanel::UpdateRefreshCount(std::int32_t count) {
  refreshCountText->SetText(std::to_string(count));
}

void ArenaMatchSelectionPanel::SetCompetitor(const ArenaMatchData& matchData) {
  // Created for the first list and kept, so that later lists use the same pool.
  if (!competitorPool)
    competitorPool.emplace(competitorPreb->GetComponent<ArenaMatchCompetitorItem>());
  const auto& opponents = matchData.OpponentList;
  const auto cards =
      competitorPool->InstantiateAll(static_cast<int>(opponents.size()), *competitorContent);
  for (std::size_t i = 0; i < cards.size(); ++i) {
    // The card gets a copy of the opponent, and so does not depend on ArenaMatchData, which the
    // next list replaces.
    cards[i]->Setup({opponents[i], [this](const auto& chosen) { OnSelectCompetitor(chosen); }});
  }
}

// Requests new opponents. The server charges the price, if there is one. If the request fails, the
// number of refreshes left does not change.
void ArenaMatchSelectionPanel::OnRefresh() {
  // Comes before the count is touched, so that repeated clicks during one request cost a single
  // refresh.
  if (GetArena().Refreshing.WarnIfUnderWay()) return;
  std::int32_t& left = GetArena().ArenaMatchData.RefreshLeftCount;
  if (left < 1) return core::TipsDialog::ShowDialog(engine::Localise("label_arena_refresh"));
  // With 3 left, the panel shows 2 before the server answers. A failure brings back 3, and a new
  // list brings the server's own count.
  UpdateRefreshCount(--left);
  GetArena().ArenaRefreshMatchReq();
  GetArena().Refreshing.Begin(*this, net::WsClientEvents::ArenaRefreshMatchList, [this] {
    // Looks up the count again instead of keeping `left`, as the callback runs after this method
    // has returned.
    UpdateRefreshCount(++GetArena().ArenaMatchData.RefreshLeftCount);
  });
}

void ArenaMatchSelectionPanel::OnCompetitorResp(const EventArenaMatchList&) {
  UpdateRefreshCount(GetArena().ArenaMatchData.RefreshLeftCount);
  SetCompetitor(GetArena().ArenaMatchData);
}

void ArenaMatchSelectionPanel::OnSelectCompetitor(const ArenaMatchOpponent& opponent) {
  // A local copy keeps the function alive even if the panel, and toClose with it, goes away during
  // the calls below.
  const auto close = toClose;
  // Has to come before close(), because `opponent` refers to data inside the clicked card.
  core::Open<ArenaSelectAttackDialog>(ArenaSelectAttackCtx{{}, opponent});
  if (close) close();
}

void ArenaMatchSelectionDialog::Show() {
  Dialog::Show();
  arenaMatchSelectionPanel->Setup([this] { Close(); });
}

// Opens the ranking again, because ArenaRankDialog closes itself when it leads here. Choosing an
// opponent closes the dialog without this step.
void ArenaMatchSelectionDialog::OnBack() {
  Close();
  core::OpenOnce<ArenaRankDialog>();
}

bool ArenaMatchSelectionDialog::HandleBackEvent() {
  OnBack();
  return true;
}

}  // namespace racer::modes
