#pragma once

#include "economy/resources/reward_status.h"
#include "engine/base/delegate.h"
#include "net/config/config_type.h"
#include "net/config/deferred.h"
#include "net/push/orders.h"
#include "net/push/routes.h"
#include "progression/career_road/career_road_cfg.h"

namespace racer::progression {

class CareerRoadMgr;

class CareerRoadMsgHandler : public net::ManagerMsgHandler<CareerRoadMgr> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

struct CareerRoadListener {
  engine::Event<> OnDataChange;
  engine::Event<std::int32_t> OnRewardClaim;  // passes the last row that the player has claimed
};

// The player's progress on the career road. The server decides which rows can be claimed. Available
// as Context::Services<CareerRoadMgr>().
class CareerRoadMgr : public core::ManagerOf<CareerRoadMgr, CareerRoadMsgHandler> {
 public:
  net::ConfigDeferred<CareerRoadCfgBundle> CfgBundle{net::ConfigType::CareerRoadCfg};
  CareerRoadListener Listener;

  // The last claimed and the last claimable row. Each includes all rows before it.
  std::int32_t GetClaimIndex() const { return ClaimIndex; }
  std::int32_t GetAllowClaimIndex() const { return AllowClaimIndex; }

  static economy::RewardStatus GetRewardStatus(std::int32_t roadIndex, std::int32_t claimIndex,
                                               std::int32_t allowClaimIndex);
  economy::RewardStatus GetRewardStatus(std::int32_t roadIndex) const {
    return GetRewardStatus(roadIndex, ClaimIndex, AllowClaimIndex);
  }
  bool CellClaimable(std::int32_t index) const;
  bool ContainClaimable() const;
  // Claims a row, which must be claimable.
  void ClaimReq(std::int32_t index);

 private:
  friend CareerRoadMsgHandler;

  void OnCareerRoadSync(const pb::CareerRoadSyncV2& message);
  void OnCareerRoadClaimed(const pb::PushCareerRoadClaimMsg& message);

  net::Orders orders;
  std::int32_t ClaimIndex = -1, AllowClaimIndex = -1;
};

struct CareerRoadHandler {
  static const CareerRoadCfgBundle& GetCfg();
  // Returns the row whose range contains this number of trophies, or null. Valid as long as the
  // table.
  static const CareerRoadCfg* ConfigByTrophy(std::int32_t trophy);
};

}  // namespace racer::progression
