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

// Normal: the free rewards. Advance: the rewards for players who have bought the pass.
enum class BPType { Normal = 1, Advance = 2 };

// The player's progress in a season. Each push creates a new record.
struct LocalBP {
  std::int32_t Sid = 0;  // 0: no season
  std::int32_t BpLv = 0;
  std::int32_t BpProg = 0;  // season points
  // Points gained toward the next level or extra reward, and points needed for it.
  std::int32_t BpLvProg = 0, BpLvMaxProg = 0;
  std::int32_t PaidSeason = 0;  // last season for which the pass is paid
  std::int32_t ExtraCnt = 0;    // extra rewards to claim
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

// The season pass. Points take the player from tier to tier. Each tier has free rewards, and more
// for players who have bought the pass. Available as Context::Services<BattlePassManager>().
class BattlePassManager : public core::ManagerOf<BattlePassManager, BattlePassMsgHandler> {
 public:
  void Init() override;

  // The progress that the player last saw. The pass animates from there to the current progress.
  std::int32_t DisplayedLv = 0, DisplayedLvProExp = 0;

  // The configuration of the current season, or null if there is none.
  const BattlePassConfig* GetConfig() const;
  const LocalBpPtr& GetNowBp() const { return NowBp; }
  // Whether the season has a reward to claim. If the season has not been received since login,
  // checks the current season.
  bool HasCanClaimedReward(std::int32_t sid) const;
  // Returns Locked for seasons that have not been received.
  economy::RewardStatus GetBpRewardStatus(std::int32_t sid, BPType type, std::int32_t tierId) const;
  const BpStyleAsset& GetNowBpStyleCfg() const {
    return BpStyleAssetUtil::GetSidStyleAsset(NowBp->Sid);
  }

  // Open the pass or its offer. If there is no season, tell the player that the pass is coming
  // soon.
  void ShowPass() const;
  void ShowOffer() const;

  // Claims a reward, which must be claimable. The server answers with the new state.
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
