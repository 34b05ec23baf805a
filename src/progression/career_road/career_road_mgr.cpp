/*
 * Holds the player's place on the road as two row indices, the last claimed and the last that may
 * be claimed, and derives the status of a row from them. Sync messages replace both indices and
 * notify the listeners, while a claim message only starts the animations. The handler functions
 * below read the config bundle held by the same manager.
 */
#include "progression/career_road/career_road_mgr.h"

#include "core/dialog/dialog.h"
#include "core/services/player_services.h"
#include "economy/resources/res_anim_handler.h"
#include "net/config/range.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "progression/career_road/career_road_screens.h"
#include "ui/items/reward_data_ext.h"

namespace racer::progression {

using economy::RewardStatus;
using engine::Bind;
using net::WsClientEvents;

RACER_PLAYER_SERVICE(CareerRoadMgr);

void CareerRoadMsgHandler::AddListener() {
  routes.On(WsClientEvents::CareerRoadSync, Bind<&CareerRoadMgr::OnCareerRoadSync>(&Mgr));
  routes.On(WsClientEvents::CareerRoadClaim, Bind<&CareerRoadMgr::OnCareerRoadClaimed>(&Mgr));
}

void CareerRoadMgr::OnCareerRoadSync(const pb::CareerRoadSyncV2& message) {
  ClaimIndex = message.claimindex();
  AllowClaimIndex = message.allowclaimindex();
  // Raised after both indices are set, as listeners work out the status from the pair.
  Listener.OnDataChange.Raise();
}

void CareerRoadMgr::OnCareerRoadClaimed(const pb::PushCareerRoadClaimMsg& message) {
  // Lets the ticket finish tearing before the rewards fly; it equals the length of the sequence in
  // CareerRoadCellViewRwd::PlayClaimAnim.
  constexpr float ClaimAnimation = 1.1f;  // of the claimed row
  Listener.OnRewardClaim.Raise(message.index());
  economy::ResAnimHandler::ShowAnimAfter(core::FindOpenNamed(engine::ClassName<CareerRoadDialog>()),
                                         ClaimAnimation,
                                         ui::RewardDataExt::ToRewardData(message.changes()));
}

void CareerRoadMgr::ClaimReq(std::int32_t index) {
  pb::CareerRoadClaim request;
  request.set_claimindex(index);
  orders.Give(WsClientEvents::CareerRoadClaimReq, request,
              [this, index] { return ClaimIndex >= index; });
}

// With a claimIndex of 3 and an allowClaimIndex of 5, row 3 is claimed, rows 4 and 5 can be
// claimed and row 6 is locked.
RewardStatus CareerRoadMgr::GetRewardStatus(std::int32_t roadIndex, std::int32_t claimIndex,
                                            std::int32_t allowClaimIndex) {
  if (roadIndex <= claimIndex) return RewardStatus::Claimed;
  return roadIndex <= allowClaimIndex ? RewardStatus::CanClaim : RewardStatus::Locked;
}

bool CareerRoadMgr::CellClaimable(std::int32_t index) const {
  const auto& rows = CfgBundle->CareerRoadCfg;
  // The range checks must stay ahead of rows[index]. Rows of another style never count as
  // claimable here, even if their status is CanClaim.
  return GetRewardStatus(index) == RewardStatus::CanClaim && index >= 0 &&
         index < std::ssize(rows) && rows[index].StyleId == CfgBundle->ClaimStyleId;
}

bool CareerRoadMgr::ContainClaimable() const {
  // Passes the row's own Index, which therefore has to match its position in the list.
  return std::ranges::any_of(CfgBundle->CareerRoadCfg,
                             [this](const CareerRoadCfg& row) { return CellClaimable(row.Index); });
}

const CareerRoadCfgBundle& CareerRoadHandler::GetCfg() {
  return *core::Context::Services<CareerRoadMgr>().CfgBundle;
}

const CareerRoadCfg* CareerRoadHandler::ConfigByTrophy(std::int32_t trophy) {
  const auto& rows = GetCfg().CareerRoadCfg;
  // Searches from the top of the road, so the later row wins if ranges overlap. Returns null if no
  // range holds the count.
  const auto row = std::find_if(rows.rbegin(), rows.rend(),
                                [&](const auto& r) { return net::InRange(r, trophy); });
  return row == rows.rend() ? nullptr : &*row;
}

}  // namespace racer::progression
