/*
 * Shows the trophy ranking as a list that loads page by page. The list asks for its first page as
 * soon as it is created, and the answer returns through PvPManager's PvpRank event. A page that
 * arrives before DelayCAll has run is held back in lastResp and handled then.
 */
#include "modes/pvp/pvp_rank_dialogs.h"

#include "core/kits/collection_kit.h"
#include "core/services/context.h"
#include "modes/pvp/pvp_manager.h"
#include "modes/shared/rank_info_utils.h"
#include "net/account/login_helper.h"
#include "net/analytics/page_open_report.h"
#include "net/copy/transfer.h"
#include "net/push/ws_client_events.h"
#include "progression/stages/stage_handler.h"
#include "ui/widgets/tab_button_hub.h"

namespace racer::modes {

RACER_COMPONENT(PvpRankTabsDialog);
RACER_COMPONENT(PvpRankListDialogListItem);
RACER_COMPONENT(PvpRankListDialogList);
RACER_COMPONENT(PvpRankListDialog);

void PvpRankTabsDialog::Show() {
  Dialog::Show();
  net::PageOpenReport::Report(net::PageOpenEvent::Rank);
  // The tabs are initialised before the first one is selected.
  tabButtonHub->Init();
  tabButtonHub->Select(0);
}

void PvpRankListDialogListItem::Setup(const pb::RankUserInfo& data) {
  const pb::UserInfo& user = data.userinfo();
  const bool isSelf = net::LoginHelper::IsSelf(user.userid());
  place->SetRank(data.rank());
  playerName->SetText(net::Transfer::Adapt<net::LocalUser>(user).GetDisplayName());
  tipText->SetText(std::to_string(data.score()));
  // The stage is not sent with the row but worked out from the score.
  stageItem->Setup(progression::StageHandler::CalStage(data.score()));
  // isSelf serves as the index: entry 0 is for other players, entry 1 for the player's own row.
  bg->SetStyle(core::CollectionKit::GetElementSafe(bgStyles, isSelf));
  tipBg->SetFill(core::CollectionKit::GetElementSafe(tipFills, isSelf));
}

void PvpRankListDialogList::OnCreated() {
  core::Context::Services<PvPManager>().Listener.PvpRank +=
      engine::Bind<&PvpRankListDialogList::OnPage>(this);
  selfContent->SetActive(false);
  GetNextPage();
}

void PvpRankListDialogList::RequestPage(std::int32_t page) {
  // The large loading view stays away while the refresh icon already shows that a page is loading.
  loadingBg->SetActive(!rankRefreshIcon->IsActive());
  SendRankReq(net::WsClientEvents::PvPRank, page);
}

std::optional<pb::RankUserInfo> PvpRankListDialogList::MakeSelfInfo() const {
  return RankInfoUtils::GetSelfRankInfo();
}

void PvpRankListDialogList::OnPage(const pb::PvpRankResp& page) {
  // Holds one page; a second early one would replace it.
  if (!isOpen) {
    lastResp = page;
    return;
  }
  loadingBg->SetActive(false);
  rankRefreshIcon->SetActive(false);
  HandData(page);
  selfContent->SetActive(HasAnyPage());
}

void PvpRankListDialogList::DelayCAll() {
  // Must be set before OnPage is called, which would otherwise store the page again.
  isOpen = true;
  if (const auto early = std::exchange(lastResp, std::nullopt)) OnPage(*early);
}

void PvpRankListDialogList::DisplayCall(bool show) {
  // No icon appears once there is no further page to fetch.
  rankRefreshIcon->SetActive(show && CouldGetNext());
}

void PvpRankListDialogList::RefreshCall() { GetNextPage(); }

}  // namespace racer::modes
