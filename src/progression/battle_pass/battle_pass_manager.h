#pragma once

#include <memory>

#include "economy/resources/reward_status.h"
#include "net/config/config_type.h"
#include "net/config/deferred.h"
#include "net/push/orders.h"
#include "net/push/routes.h"
#include "progression/battle_pass/battle_pass_cfg.h"
#include "progression/battle_pass/bp_style_asset.h"

namespace racer::core {
struct EventHomeLoadEnd;
}

namespace racer::progression {

enum class BPType { Normal = 1, Advance = 2 };  // the free and the paid rewards

// The player's way through a season. Each push brings a new record.
struct LocalBP {
  std::int32_t Sid = 0;  // 0: no season
  std::int32_t BpLv = 0;
  std::int32_t BpProg = 0;                     // points of the season
  std::int32_t BpLvProg = 0, BpLvMaxProg = 0;  // of the level; then of the next extra reward
  std::int32_t PaidSeason = 0;                 // the pass is bought up to this season
  std::int32_t ExtraCnt = 0;                   // extra rewards to claim
  engine::OrderedMap<std::int32_t, economy::RewardStatus> FreeClaimState, PayClaimState;  // by id

  bool IsReached(std::int32_t level) const { return BpLv - 1 >= level; }
  bool IsPaid() const { return PaidSeason >= Sid; }
  economy::RewardStatus GetStatus(BPType type, std::int32_t tierId) const;
  bool HasClaimable() const;
};
using LocalBpPtr = std::shared_ptr<const LocalBP>;

struct EventBattlePassUpdate {
  const BattlePassConfig& Config;
  LocalBpPtr NowBp;
};

class BattlePassManager;

class BattlePassMsgHandler : public net::ManagerMsgHandler<BattlePassManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// The season pass: points bring the player from step to step, each with a free reward and one for
// those who have bought the pass. Reached with Context::Services<BattlePassManager>().
class BattlePassManager : public core::ManagerOf<BattlePassManager, BattlePassMsgHandler> {
 public:
  void Init() override;

  // What the player saw last: the pass shows him what he has reached since.
  std::int32_t DisplayedLv = 0, DisplayedLvProExp = 0;

  // Of the season that runs; null without one.
  const BattlePassConfig* GetConfig() const;
  const LocalBpPtr& GetNowBp() const { return NowBp; }
  // Of any season that the server has told since the player came; the running one for others.
  bool HasCanClaimedReward(std::int32_t sid) const;
  // Locked for seasons that it has not told.
  economy::RewardStatus GetBpRewardStatus(std::int32_t sid, BPType type, std::int32_t tierId) const;
  const BpStyleAsset& GetNowBpStyleCfg() const {
    return BpStyleAssetUtil::GetSidStyleAsset(NowBp->Sid);
  }

  // Opens the pass, or its offer. Without a season the player is told to come back.
  void ShowPass() const;
  void ShowOffer() const;

  // Ask only for what can be claimed; the server answers with the next state.
  void ClaimRwd(std::int32_t sid, std::int32_t tierId, pb::BpRewardClaimType type);
  void BuyRep(std::int32_t sid) const;

 private:
  void OnHomeLoadEnd(const core::EventHomeLoadEnd&);
  friend BattlePassMsgHandler;

  void UpdateBySyncData(const pb::BattlePassSync& message);
  void OnRewardClaimed(const pb::PushBattlepassClaimMsg& message);
  void EndSeason(std::int32_t sid) const;

  net::Orders orders;
  net::ConfigDeferred<BattlePassConfigBundle> CfgDict{net::ConfigType::BattlePassCfg};
  LocalBpPtr NowBp = std::make_shared<LocalBP>();
  engine::OrderedMap<std::int32_t, LocalBpPtr> LocalBp;  // by season
};

}  // namespace racer::progression
