/*
 * Runs a paid draw from the request to the rewards. Capture() records what the player has and
 * gives this snapshot to Drawing together with the function that sends the request. The answer
 * comes as a grant through the push route; if it is lost, RecoverLostDraw() compares the snapshot
 * with the present state instead. Both ways end in OnCaptureSuccess(), which passes the rewards to
 * an open machine or keeps them for later.
 */
#include "athletes/capture/capture_by_random.h"

#include "athletes/capture/athlete_capture.h"
#include "athletes/capture/capture_screens.h"
#include "athletes/widgets/late_results.h"
#include "athletes/widgets/missing_res.h"
#include "core/audio/audio_controller.h"
#include "core/services/context.h"
#include "economy/resources/currency_manager.h"
#include "net/config/boot_config_manager.h"
#include "net/push/push_msg_controller.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "roster/athletes/athlete.h"
#include "ui/items/reward_data_ext.h"

namespace racer::athletes {

using core::RewardData;
using economy::ResHandler;

namespace {

const roster::Athlete& GetRoster() { return core::Context::Services<roster::Athlete>(); }

}  // namespace

// The callback holds `this`, so the object must not move while Drawing exists.
CaptureByRandom::CaptureByRandom(AthleteCapture& capture)
    : Drawing(net::WsClientEvents::ClawRandomCatchReward,
              [this](const auto& before) { return RecoverLostDraw(before); }),
      capture(capture) {}

void CaptureByRandomMsgHandler::AddListener() {
  routes.OnGrant(net::ItemChangeType::CawRandomType,
                 engine::Bind<&CaptureByRandomMsgHandler::OnGrant>(this));
}

void CaptureByRandomMsgHandler::OnGrant(const pb::ItemChangeResp& grant) {
  // Grants that Drawing does not accept are ignored here.
  if (Mgr.Drawing.Take(grant)) {
    Mgr.OnCaptureSuccess(ui::RewardDataExt::ToRewardData(grant.changes()));
  }
}

const net::CaptureRandomCfg& CaptureByRandom::Config() {
  return net::BootConfigManager::DrawCard->DrawAnimalCfg;
}

bool CaptureByRandom::CouldCost() {
  const auto& buttons = Config().ClawCostCfg;
  return std::ranges::any_of(buttons, &BtnCfgRedDot);
}

bool CaptureByRandom::BtnCfgRedDot(const net::CaptureCostCfg& costCfg) {
  return costCfg.ShowRedDot == 1 && ResHandler::ResEnough(costCfg.ClawCosts);
}

int CaptureByRandom::GetRarity(const RewardData& reward) {
  if (reward.GetMainType() != core::ResMainType::Athlete) return 0;
  return static_cast<int>(GetRoster().GetAthleteRarity(reward.ItemId));
}

// Stops at the first item that is short, so the player gets one offer at a time. With a price of
// 10 and a balance of 7, it offers the missing 3.
bool CaptureByRandom::CheckCost(const net::CaptureCostCfg& costCfg) {
  for (const RewardData& cost : costCfg.ClawCosts) {
    const std::int32_t balance = ResHandler::GetResCnt(cost.ItemId);
    if (balance >= cost.ItemCnt) continue;
    core::AudioController::PlayShotWithLoad(core::AudioConstant::SfxFail);
    OfferMissingRes({cost.ItemId, cost.ItemCnt - balance});
    return false;
  }
  return true;
}

bool CaptureByRandom::Capture(std::int32_t clawType, engine::Component& machine,
                              std::function<void()> onStopWaiting) {
  pb::ClawRandomReq request;
  request.set_clawtype(clawType);
  // Must be taken before the request is sent. Otherwise the rewards could already be in it and
  // would not show up as a difference.
  DrawSnapshot before{.Totals = net::PushMsgController::Instance().SyncHandler.GetTotals()};
  for (const auto& [id, athlete] : GetRoster().AthleteInfoDict) before.Athletes.push_back(id);
  const auto send = [&] {
    return net::WsClient::Instance().SendEvent(net::WsClientEvents::ClawRandomCatchReward, request);
  };
  return Drawing.Give(machine, before, send, std::move(onStopWaiting));
}

// Only the price proves that there was a draw, because purchases and rewards may have changed the
// other balances. After a draw, the player usually has less of the currency that it costs. However,
// duplicates may refund more than the price. The player then has more of this currency, and no
// other balance has changed.
std::optional<std::vector<RewardData>> CaptureByRandom::FindRewardsSince(
    const net::BalanceSyncHandler::Totals& before,
    const std::vector<net::CaptureCostCfg>& buttons) {
  // Starts with the present totals and subtracts the old ones. An item that has vanished since
  // then starts at 0 and so gets a negative change.
  net::BalanceSyncHandler::Totals changes =
      net::PushMsgController::Instance().SyncHandler.GetTotals();
  for (const auto& [itemId, total] : before) changes[itemId] -= total;
  // Counted before isPaid() runs, because its lookup adds a zero entry for a currency that is in
  // neither snapshot.
  const auto changed =
      std::ranges::count_if(changes, [](const auto& change) { return change.second != 0; });
  const auto isPaid = [&](const RewardData& cost) {
    const std::int32_t change = changes[cost.ItemId];
    // Example with a price of 10: a change from 100 to 90 proves the draw. If duplicates refund
    // 15, the change is from 100 to 105, which counts only if nothing else has changed.
    return change < 0 || (change > 0 && changed == 1);
  };
  if (std::ranges::none_of(buttons, [&](const net::CaptureCostCfg& button) {
        return std::ranges::any_of(button.ClawCosts, isPaid);
      })) {
    return {};
  }
  // Only gains are rewards. In the refund example this is the net gain of 5, not the 15 that were
  // refunded.
  std::vector<RewardData> rewards;
  for (const auto& [itemId, change] : changes) {
    if (change > 0) rewards.push_back({itemId, change});
  }
  return rewards;
}

// New athletes are the clearest sign, so the balances are compared only if there are none. An
// athlete found this way has the count 1.
bool CaptureByRandom::RecoverLostDraw(const DrawSnapshot& before) const {
  std::vector<RewardData> joined;
  for (const auto& [id, athlete] : GetRoster().AthleteInfoDict) {
    if (std::ranges::count(before.Athletes, id) == 0) joined.push_back({id, 1});
  }
  if (joined.empty())
    joined = FindRewardsSince(before.Totals, Config().ClawCostCfg).value_or(joined);
  if (joined.empty()) return false;
  OnCaptureSuccess(std::move(joined));
  return true;
}

// Moves the first athlete to the front by a swap, as the listeners expect. Without an athlete, or
// with an empty list, the order stays as it is.
void CaptureByRandom::OnCaptureSuccess(std::vector<RewardData> rewards) const {
  const auto athlete = std::ranges::find_if(rewards, [](const RewardData& reward) {
    return reward.GetMainType() == core::ResMainType::Athlete;
  });
  if (athlete != rewards.end()) std::iter_swap(rewards.begin(), athlete);
  // With neither screen open, nobody would show the result, so it goes to LateResults.
  if (core::IsOpen<CaptureGachaDialog>() || core::IsOpen<CaptureRandomDialog>()) {
    return capture.Listener.OnCaptureRandomComplete.Raise(rewards);
  }
  core::Context::Services<LateResults>().AddRewards(std::move(rewards));
}

}  // namespace racer::athletes
