/*
 * Holds the player's season pass records and passes changes on to the screens. Each BattlePassSync
 * push becomes a new record, which updates the BpExp currency and is then published as
 * EventBattlePassUpdate. Claims and purchases only send requests; the records change when the next
 * sync arrives. Records of earlier seasons received since login stay in LocalBp, so that their
 * rewards can still be looked up.
 */
#include "progression/battle_pass/battle_pass_manager.h"

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/services/player_services.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/res_anim_handler.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/task/waits.h"
#include "net/push/map_entries.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "progression/battle_pass/battle_pass_screens.h"
#include "ui/items/reward_data_ext.h"

namespace racer::progression {

using economy::RewardStatus;
using engine::Bind;
using net::WsClientEvents;

RACER_PLAYER_SERVICE(BattlePassManager);

namespace {

using States = engine::OrderedMap<std::int32_t, RewardStatus>;

// The server's numbers are cast unchecked, so the values of RewardStatus must match those of the
// protocol.
template <class Entries>
States ToStates(const Entries& entries) {
  States states;
  for (const auto& [id, entry] : net::UniqueEntries(entries)) {
    states[id] = static_cast<RewardStatus>(entry->value());
  }
  return states;
}

bool ContainsClaimable(const States& states) {
  return std::ranges::any_of(
      states, [](const auto& state) { return state.second == RewardStatus::CanClaim; });
}

}  // namespace

const BpStyleAsset& BpStyleAssetUtil::GetSidStyleAsset(int sid) {
  static const BpStyleAsset plain;
  const auto* const all = BpStyleAssetScriptable::Instance();
  if (!all) return plain;
  // Tries the season's own style, then the shared base style. The plain style is static because
  // the caller receives a reference.
  for (const std::string& name : {StyleAssetPath(sid), std::string("BpStyleBase")}) {
    if (const auto* const style = engine::FindValue(all->Styles, name)) return *style;
  }
  return plain;
}

RewardStatus LocalBP::GetStatus(BPType type, std::int32_t tierId) const {
  const States& states = type == BPType::Advance ? PayClaimState : FreeClaimState;
  return engine::GetValue(states, tierId, RewardStatus::Locked);
}

bool LocalBP::HasClaimable() const {
  // A record with Sid 0 stands for no season and so has nothing to claim, whatever else it holds.
  return Sid != 0 &&
         (ContainsClaimable(FreeClaimState) || ContainsClaimable(PayClaimState) || ExtraCnt > 0);
}

void BattlePassMsgHandler::AddListener() {
  routes.On(WsClientEvents::BattlePassSync, Bind<&BattlePassManager::UpdateBySyncData>(&Mgr));
  // The claim response only plays the reward animation. The claimed state comes with a sync.
  routes.On(WsClientEvents::BattlePassClaimResp, Bind<&BattlePassManager::OnRewardClaimed>(&Mgr));
}

void BattlePassManager::Init() {
  ManagerOf::Init();
  core::Bus().Subscribe(Bind<&BattlePassManager::OnHomeLoadEnd>(this));
}

// Preloads the banner, so that the shop opens faster.
static engine::Task<> PreloadBanner(std::string name) {
  // The name is taken by value, so the coroutine keeps its own copy across the wait.
  co_await engine::Seconds(0.5);
  engine::FindTemplate(name);
}

void BattlePassManager::OnHomeLoadEnd(const core::EventHomeLoadEnd&) {
  engine::StartTask(PreloadBanner(GetNowBpStyleCfg().ShopBanner));
}

void BattlePassManager::UpdateBySyncData(const pb::BattlePassSync& message) {
  // Builds a new record instead of changing the current one, because dialogs may still hold the
  // old one through a LocalBpPtr.
  auto state = std::make_shared<LocalBP>();
  state->Sid = message.sid();
  state->BpLv = message.bplv();
  state->BpProg = message.bpprog();
  state->BpLvProg = message.bplvprog();
  state->BpLvMaxProg = message.bplvmaxprog();
  state->PaidSeason = message.paidseason();
  state->ExtraCnt = message.extracnt();
  state->FreeClaimState = ToStates(message.freeclaimstate());
  state->PayClaimState = ToStates(message.payclaimstate());
  const std::int32_t before = NowBp->Sid;
  // Replaced before the currency sync and the event, so that listeners which call GetNowBp see the
  // new season and points.
  NowBp = std::move(state);

  // Marks the first state of a season as a sync, so that its points are not shown as a reward.
  const bool isFirst = !std::exchange(LocalBp[NowBp->Sid], NowBp);
  core::Context::Services<economy::CurrencyManager>().SyncData(
      ui::RewardDataExt::Create(core::ResType::BpExp, NowBp->BpProg), isFirst);
  // Starts the seen progress at the current one, so that a season's first state plays no
  // animation. Level 5 gives DisplayedLv 4, and the dialog finds no rise.
  if (isFirst) {
    DisplayedLv = NowBp->BpLv - 1;
    DisplayedLvProExp = NowBp->BpLvProg;
  }
  // The event carries a reference to the configuration, so without one nothing is published.
  if (const BattlePassConfig* config = GetConfig()) {
    core::Bus().Publish(EventBattlePassUpdate{*config, NowBp});
  }
  // The previous id is 0 at the first sync after login, when there is no old season to close.
  if (before != 0 && before != NowBp->Sid) EndSeason(before);
}

// Closes the old season's offer. If the pass is open, it reopens with the new season.
void BattlePassManager::EndSeason(std::int32_t sid) const {
  // Uses the old season's id, because NowBp already belongs to the new one and may name another
  // dialog.
  core::CloseNamed(BpStyleAssetUtil::GetSidStyleAsset(sid).PayDialogKey);
  if (!core::IsOpen<BattlePassDialog>()) return;
  core::Close<BattlePassDialog>();
  ShowPass();
}

void BattlePassManager::OnRewardClaimed(const pb::PushBattlepassClaimMsg& message) {
  economy::ResAnimHandler::ShowAnim(ui::RewardDataExt::ToRewardData(message.changes()),
                                    pb::ResourceAnimationNone);
}

// Null while the configuration is not available, or if it has no entry for the current season. The
// pointer leads into CfgDict, so don't keep it beyond that data.
const BattlePassConfig* BattlePassManager::GetConfig() const {
  if (!CfgDict.GetValue()) return nullptr;
  const auto& seasons = CfgDict->BattlePassCfg;
  const auto season =
      std::ranges::find_if(seasons, [&](const auto& s) { return s.sid == NowBp->Sid; });
  return season == seasons.end() ? nullptr : &*season;
}

bool BattlePassManager::HasCanClaimedReward(std::int32_t sid) const {
  return engine::GetValue(LocalBp, sid, NowBp)->HasClaimable();
}

RewardStatus BattlePassManager::GetBpRewardStatus(std::int32_t sid, BPType type,
                                                  std::int32_t tierId) const {
  const auto season = LocalBp.find(sid);
  return season == LocalBp.end() ? RewardStatus::Locked : season->second->GetStatus(type, tierId);
}

void BattlePassManager::ShowPass() const {
  if (!GetConfig()) return core::TipsDialog::ShowDialog(engine::Localise("label_coming_soon"));
  core::OpenOnce<BattlePassDialog>();
}

void BattlePassManager::ShowOffer() const {
  if (!GetConfig()) return core::TipsDialog::ShowDialog(engine::Localise("label_coming_soon"));
  core::OpenNamed(GetNowBpStyleCfg().PayDialogKey);
}

void BattlePassManager::ClaimRwd(std::int32_t sid, std::int32_t tierId,
                                 pb::BpRewardClaimType type) {
  pb::BpRewardClaimReq request;
  request.set_type(type);
  request.set_id(tierId);
  request.set_sid(sid);
  const std::int32_t extra = NowBp->ExtraCnt;  // extra rewards before the claim
  // The lambda tells from the records whether the claim has gone through. A tier is done when it
  // is no longer CanClaim. Extra rewards have no status of their own, so their count must drop:
  // with 2 before the claim, 1 means done. A change of season also settles an extra claim.
  orders.Give(WsClientEvents::BattlePassClaim, request, [this, sid, tierId, type, extra] {
    if (type == pb::Bp_REWARD_CLAIM_TYPE_EXTRA) return NowBp->Sid != sid || NowBp->ExtraCnt < extra;
    const BPType kind = type == pb::BP_REWARD_CLAIM_TYPE_NORMAL ? BPType::Normal : BPType::Advance;
    return GetBpRewardStatus(sid, kind, tierId) != RewardStatus::CanClaim;
  });
}

// Changes nothing locally and, unlike ClaimRwd, has no check for completion.
void BattlePassManager::BuyRep(std::int32_t sid) const {
  pb::BpBuyExpReq request;
  request.set_sid(sid);
  net::WsClient::Instance().SendEvent(WsClientEvents::BattlePassBuyExp, request);
}

}  // namespace racer::progression
