#pragma once

#include <cstdint>
#include <vector>

#include "core/items/reward_data.h"
#include "net/ws/pb.h"
#include "proto/pvp.pb.h"

namespace racer::modes {

struct PvpLeagueReward {
  std::int32_t Start = 0, End = 0;  // ranks; End is the first beyond, -1 leaves it open
  std::vector<core::RewardData> RewardList;
};

struct PvpLeagueData {
  std::int32_t Id = 0;  // of the present period
  bool IsJoin = false;
  std::int32_t SettlementId = 0;  // of an ended period whose reward waits; below 1: none
  std::int32_t Rank = 0;          // below 1: none
  std::int32_t Score = 0;
  pb::ActivityTime ActivityTime;
  std::vector<PvpLeagueReward> LeagueRewards;
};

struct EventLeagueUpdate {};
// A page of the ranking has come.
struct EventLeagueRank {
  pb::PvpRankResp Resp;
};

// The star league: stars won in trophy races count for a ranking that runs in periods.
class PvpLeague {
 public:
  PvpLeagueData Data;

  void SyncLeague(const pb::PvpLeagueSync& message);
  void SyncLeagueRank(const pb::PvpRankResp& message);
  void RewardClaimResp(const pb::ItemChangeResp& message);
};

}  // namespace racer::modes
