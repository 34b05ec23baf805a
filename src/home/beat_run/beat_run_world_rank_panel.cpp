/*
 * Fills the ranking tab page by page. Init requests the first page, and the answer comes back
 * through the event bus to HandleData, which updates the player's row and adds the expected rows.
 */
#include "home/beat_run/beat_run_world_rank_panel.h"

#include "core/events/event_bus.h"
#include "modes/shared/player_rank_item.h"
#include "modes/shared/rank_info_utils.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"

namespace racer::home {

RACER_COMPONENT(BeatRunWorldRankPanel);

void BeatRunWorldRankPanel::OnCreated() {
  core::Bus().Subscribe<EventBeatRunRank>(engine::Bind<&BeatRunWorldRankPanel::HandleData>(this));
}

void BeatRunWorldRankPanel::Init() {
  // Reopening the tab keeps the pages it already has.
  if (HasAnyPage()) return;
  // Zeros stand in the player's row until the first answer brings the real score and rank.
  ShowSelf(0, 0);
  GetNextPage();
}

void BeatRunWorldRankPanel::RequestPage(std::int32_t page) {
  pb::PvpRankReq request;
  request.set_page(page);
  net::WsClient::Instance().SendEvent(net::WsClientEvents::PvpRankReq, request);
}

void BeatRunWorldRankPanel::HandleData(const EventBeatRunRank& event) {
  const pb::PvpRankResp& page = event.Resp;
  ShowSelf(page.selftrophy(), page.selfrank());
  if (!page.list().empty() && IsExpected(page.page())) {
    HandPage(page.page(), page.pagecount(), page.list());
    ShowRows();
  }
  // An empty page after earlier rows does not bring up the notice.
  noMember->SetActive(page.list().empty() && !HasAnyPage());
}

void BeatRunWorldRankPanel::ShowSelf(std::int32_t score, std::int32_t rank) {
  pb::RankUserInfo self = modes::RankInfoUtils::GetSelfRankInfo();
  self.set_score(score);
  self.set_rank(rank);
  selfItem->Setup(self);
}

}  // namespace racer::home
