/*
 * Requests an activity's ranking over the WebSocket and passes the pages received to the base
 * panel. SetUp starts over for an event and activity, and the owner of the panel delivers each
 * answer through HandPage.
 */
#include "progression/activity/activity_rank_list_panel.h"

#include "net/ws/ws_client.h"
#include "proto/activity.pb.h"

namespace racer::progression {

RACER_COMPONENT(ActivityRankListPanel);

void ActivityRankListPanel::SetUp(std::string_view reqActivityEvent, std::int32_t reqActivityId) {
  activityEvent = reqActivityEvent;
  activityId = reqActivityId;
  // The event and ID are set before this, because RequestPage reads them.
  Clear();
  GetNextPage();
}

void ActivityRankListPanel::RequestPage(std::int32_t page) {
  pb::ActivityRankReq request;
  request.set_activityid(activityId);
  request.set_page(page);
  net::WsClient::Instance().SendEvent(activityEvent, request);
}

void ActivityRankListPanel::HandPage(
    std::int32_t page, std::int32_t pageCount,
    const google::protobuf::RepeatedPtrField<pb::RankUserInfo>& rows) {
  // Checked before the base class takes the rows, so a repeated page changes nothing.
  if (!IsExpected(page)) return;
  RankControlPanel::HandPage(page, pageCount, rows);
  ShowRows();
  noMember->SetActive(RankList.empty());
}

}  // namespace racer::progression
