#include "athletes/boutique/boutique_mgr.h"

#include "athletes/capture/capture_by_random.h"
#include "core/services/player_services.h"
#include "net/config/boot_config_manager.h"
#include "net/push/push_msg_controller.h"
#include "net/push/refusals.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "ui/items/reward_data_ext.h"

namespace racer::athletes {

RACER_PLAYER_SERVICE(BoutiqueMgr);

namespace {

const net::BalanceSyncHandler::Totals& GetTotals() {
  return net::PushMsgController::Instance().SyncHandler.GetTotals();
}

}  // namespace

void BoutiqueMsgHandler::AddListener() {
  routes.OnGrant(net::ItemChangeType::ClawSkinItem,
                 engine::Bind<&BoutiqueMsgHandler::OnCaptureSuccess>(this));
}

void BoutiqueMsgHandler::OnCaptureSuccess(const pb::ItemChangeResp& grant) {
  Mgr.Drawing.End();
  TransformItems transforms;
  for (const pb::TransformItem& item : grant.transformitems()) transforms[item.index()] = item;
  Mgr.Listener.OnCaptureSkinComplete.Raise(ui::RewardDataExt::ToRewardData(grant.changes()),
                                           transforms);
}

const net::CaptureSkinCfg& BoutiqueMgr::Config() {
  return net::BootConfigManager::DrawCard->DrawSkinCfg;
}

bool BoutiqueMgr::CouldCost() {
  const auto& buttons = Config().ClawSkinCostCfg;
  return std::any_of(buttons.begin(), buttons.end(), &athletes::CaptureByRandom::BtnCfgRedDot);
}

bool BoutiqueMgr::Capture(std::int32_t clawType) {
  if (Drawing.HoldsBack()) return false;
  before = GetTotals();
  pb::ClawRandomReq request;
  request.set_clawtype(clawType);
  const auto& event = net::WsClientEvents::ClawRandomSkinReward;
  const bool isSent = net::WsClient::Instance().SendEvent(event, request);
  if (!isSent) net::TellFailure(event);
  return isSent;
}

bool BoutiqueMgr::FindLostGrant() const {
  bool isPaid = false;
  std::vector<core::RewardData> gains;
  for (const auto& [itemId, count] : GetTotals()) {
    const auto old = before.find(itemId);
    const std::int32_t change = count - (old == before.end() ? 0 : old->second);
    isPaid |= change < 0;
    if (change > 0) gains.push_back({itemId, change});
  }
  if (isPaid) Listener.OnCaptureSkinComplete.Raise(gains, {});
  return isPaid;
}

}  // namespace racer::athletes
