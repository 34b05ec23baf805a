/*
 * Sends draws to the server and delivers their prizes. Capture registers the draw with Drawing,
 * together with the player's totals at that moment. The result arrives either as a grant, through
 * BoutiqueMsgHandler, or from RecoverLostDraw, which compares those totals with the present ones.
 * Both ways end in OnDrawn, which picks the receiver.
 */
#include "athletes/boutique/boutique_mgr.h"

#include "athletes/boutique/boutique_screens.h"
#include "athletes/capture/capture_by_random.h"
#include "athletes/widgets/late_results.h"
#include "core/services/player_services.h"
#include "net/config/boot_config_manager.h"
#include "net/push/push_msg_controller.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "ui/items/reward_data_ext.h"

namespace racer::athletes {

RACER_PLAYER_SERVICE(BoutiqueMgr);

BoutiqueMgr::BoutiqueMgr()
    : Drawing(net::WsClientEvents::ClawRandomSkinReward,
              [this](const Totals& before) { return RecoverLostDraw(before); }) {}

void BoutiqueMsgHandler::AddListener() {
  routes.OnGrant(net::ItemChangeType::ClawSkinItem,
                 engine::Bind<&BoutiqueMsgHandler::OnCaptureSuccess>(this));
}

void BoutiqueMsgHandler::OnCaptureSuccess(const pb::ItemChangeResp& grant) {
  // A grant that Drawing doesn't take is dropped here, before any prize is shown.
  if (!Mgr.Drawing.Take(grant)) return;
  TransformItems transforms;
  // The index is the prize's position in the list of changes, which lets the boutique match each
  // conversion to its reward.
  for (const pb::TransformItem& item : grant.transformitems()) transforms[item.index()] = item;
  Mgr.OnDrawn(ui::RewardDataExt::ToRewardData(grant.changes()), transforms);
}

const net::CaptureSkinCfg& BoutiqueMgr::Config() {
  return net::BootConfigManager::DrawCard->DrawSkinCfg;
}

bool BoutiqueMgr::CouldCost() {
  const auto& buttons = Config().ClawSkinCostCfg;
  return std::ranges::any_of(buttons, &athletes::CaptureByRandom::BtnCfgRedDot);
}

bool BoutiqueMgr::Capture(std::int32_t clawType, engine::Component& machine,
                          std::function<void()> onStopWaiting) {
  pb::ClawRandomReq request;
  request.set_clawtype(clawType);
  const auto send = [&] {
    return net::WsClient::Instance().SendEvent(net::WsClientEvents::ClawRandomSkinReward, request);
  };
  return Drawing.Give(machine, net::PushMsgController::Instance().SyncHandler.GetTotals(), send,
                      std::move(onStopWaiting));
}

void BoutiqueMgr::OnDrawn(const std::vector<core::RewardData>& rewards,
                          const TransformItems& transforms) const {
  if (core::IsOpen<BoutiqueDialog>()) {
    return Listener.OnCaptureSkinComplete.Raise(rewards, transforms);
  }
  // Without an open boutique there is no reveal, so the conversions are left out and just the
  // rewards are passed on.
  core::Context::Services<LateResults>().AddRewards(rewards);
}

bool BoutiqueMgr::RecoverLostDraw(const Totals& before) const {
  const auto rewards = CaptureByRandom::FindRewardsSince(before, Config().ClawSkinCostCfg);
  // Totals don't tell which prizes were converted, so recovered ones are shown as if drawn
  // directly.
  if (rewards) OnDrawn(*rewards, {});
  return rewards.has_value();
}

}  // namespace racer::athletes
